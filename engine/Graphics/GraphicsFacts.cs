using System.Numerics;

namespace Engine.Graphics;

/// <summary>
/// Conventions that differ between graphics APIs. OpenGL counts texture rows from the bottom, and depth grows with distance;
/// the setters let tests try the conventions of other APIs.
/// </summary>
public static class GraphicsFacts
{
    public static bool TextureOriginIsTop { get; set; }

    public static bool DepthIsReversed { get; set; }

    /// <summary>The graphics processor finds hidden surfaces itself, so drawing near things first gains nothing.</summary>
    public static bool RemovesHiddenSurfaces { get; set; }

    /// <summary>Asks the device whether it can draw into textures of a format.</summary>
    /// <exception cref="InvalidOperationException">No window is open.</exception>
    public static bool SupportsRenderTexture(TextureFormat format) =>
        (GraphicsDevice.Current ?? throw new InvalidOperationException("There is no graphics device to ask.")).CanDrawInto(format);

    /// <summary>A projection as the device wants it.</summary>
    /// <param name="projection">In OpenGL's form.</param>
    /// <param name="intoTexture">Matters where textures count from the top: their pictures are drawn upside down.</param>
    public static Matrix4x4 ToDeviceProjection(Matrix4x4 projection, bool intoTexture)
    {
        if (TextureOriginIsTop && intoTexture)
        {
            projection *= Matrix4x4.CreateScale(1, -1, 1);
        }

        if (DepthIsReversed)
        {
            // Maps depth from [-1, 1] to [1, 0].
            projection *= Matrix4x4.CreateScale(1, 1, -0.5f) * new Matrix4x4(1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0.5f, 1);
        }

        return projection;
    }
}
