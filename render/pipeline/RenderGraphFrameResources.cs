using Engine.Rendering;

namespace Render.Pipeline;

/// <summary>The textures of the camera that is being drawn.</summary>
internal sealed class RenderGraphFrameResources
{
    /// <summary>What the finished picture goes to.</summary>
    public TextureHandle backBufferColor;
    public TextureHandle cameraColor;
    public TextureHandle cameraDepth;
}
