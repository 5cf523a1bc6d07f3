namespace Engine.Graphics;

/// <summary>A texture that cameras draw into. It starts transparent, and with the farthest depth.</summary>
public sealed class RenderTexture : Texture
{
    /// <exception cref="NotSupportedException">Only plain textures with one sample a texel can be made here.</exception>
    public RenderTexture(RenderTextureDescriptor descriptor)
    {
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(descriptor.Width);
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(descriptor.Height);
        if (descriptor is { Dimension: not TextureDimension.Plane } or { Samples: > 1 } or { HasMipMaps: true }
            or { ColorFormat: TextureFormat.Astc4x4 })
        {
            throw new NotSupportedException($"A render texture can't be made of {descriptor}.");
        }

        Descriptor = descriptor;
    }

    public RenderTexture(int width, int height)
        : this(new RenderTextureDescriptor(width, height) { DepthFormat = DepthFormat.Depth24Stencil8 })
    {
    }

    public RenderTextureDescriptor Descriptor { get; }

    public override int Width => Descriptor.Width;

    public override int Height => Descriptor.Height;

    internal GpuResource? GpuDepth { get; set; }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        GpuDepth?.Release();
        GpuDepth = null;
    }
}
