using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>The shader properties that the engine itself sets, for every camera.</summary>
public static class BuiltInProperty
{
    public static int View { get; } = ShaderProperty.ToId("engine_View");

    public static int Projection { get; } = ShaderProperty.ToId("glstate_matrix_projection");

    public static int ViewProjection { get; } = ShaderProperty.ToId("engine_ViewProjection");
}
