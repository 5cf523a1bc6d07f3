/*
 * Gives a render type's name from an array read once by reflection.
 */
namespace Render.Pipeline;

public static class CameraTypeUtility
{
    private static readonly string[] s_CameraTypeNames = Enum.GetNames<CameraRenderType>();

    /// <summary>
    /// The cast turns negative values into huge ones, so one comparison catches both ends;
    /// outsiders get the first name.
    /// </summary>
    public static string GetName(this CameraRenderType type) =>
        (uint)type < (uint)s_CameraTypeNames.Length ? s_CameraTypeNames[(int)type] : s_CameraTypeNames[0];
}
