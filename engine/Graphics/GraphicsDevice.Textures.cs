/*
 * Gives textures their OpenGL copies on first use and binds them for draws. PrepareTextures
 * resolves and uploads a draw's textures first, because creating one binds it to unit 0 and would
 * displace a texture already bound there. BindTexture then finds the copies ready and skips calls
 * that would change nothing. For that, m_BoundTextures must match what each unit really holds, and
 * AppliedSampling what was last set on the texture.
 */
using Silk.NET.OpenGL;

namespace Engine.Graphics;

public partial class GraphicsDevice
{
    private readonly Texture2D m_White;

    /// <summary>
    /// A block answers null both for a property it lacks and for one that holds numbers, so either
    /// falls through to the next source. White comes last, so the result is never null.
    /// </summary>
    private Texture TextureOf(in DrawCall call, int id) =>
        call.Properties?.GetTexture(id) ?? call.Material.GetTexture(id) ?? Globals.GetTexture(id) ?? m_White;

    /// <summary>Uploads a draw's textures, before any state is set for it. False when one can't be used.</summary>
    private bool PrepareTextures(GpuProgram program, in DrawCall call)
    {
        foreach (GpuProgram.Uniform uniform in program.Uniforms)
        {
            if (uniform.Kind == UniformKind.Texture)
            {
                Texture texture = TextureOf(call, uniform.Id);
                if (!CanUse(texture))
                {
                    return false;
                }

                // Called for its side effect: the name is dropped, but a missing copy is made now.
                SampledNameOf(texture);
            }
        }

        return true;
    }

    /// <summary>
    /// Null passes, as does a side of exactly MaxTextureSize; a destroyed texture doesn't.
    /// </summary>
    private bool CanUse(Texture? texture)
    {
        if (texture == null || Math.Max(texture.Width, texture.Height) <= MaxTextureSize)
        {
            return texture is not { IsDestroyed: true };
        }

        // Remembering the device keeps a texture that is drawn every frame from logging the same
        // error each time.
        if (texture.RefusedBy != this)
        {
            texture.RefusedBy = this;
            EngineConsole.Error($"[GraphicsDevice] {texture} is too large and isn't used: it has {texture.Width} x {texture.Height} "
                + $"texels, and the device takes {MaxTextureSize} a side.");
        }

        return false;
    }

    /// <summary>
    /// A render texture without colours is sampled through its depth; one with both gives its
    /// colours.
    /// </summary>
    private uint SampledNameOf(Texture texture) =>
        texture is RenderTexture { Descriptor.ColorFormat: null } depth ? DepthNameOf(depth) : NameOf(texture);

    private void BindTexture(int unit, Texture texture)
    {
        uint name = SampledNameOf(texture);
        if (m_BoundTextures[unit] != name)
        {
            m_BoundTextures[unit] = name;
            m_StateChanges++;
            m_Gl.ActiveTexture(TextureUnit.Texture0 + unit);
            m_Gl.BindTexture(TextureTarget.Texture2D, name);
        }

        // Sampling belongs to the texture, not the unit. The unit is selected again because the
        // block above may have been skipped, and TexParameter changes whatever the active unit
        // holds.
        if (texture.AppliedSampling != (texture.FilterMode, texture.WrapMode))
        {
            texture.AppliedSampling = (texture.FilterMode, texture.WrapMode);
            m_Gl.ActiveTexture(TextureUnit.Texture0 + unit);
            ApplySampling(texture);
        }
    }

    private uint NameOf(Texture texture)
    {
        // True without a copy, and also when the copy belongs to another device, whose names mean
        // nothing here.
        if (texture.Gpu?.Device != this)
        {
            texture.Gpu = texture switch
            {
                Texture2D picture => CreateTexture(picture, FormatOf(picture.Format), picture.CopyTexels()),
                RenderTexture { Descriptor.ColorFormat: { } format } target => CreateTexture(target, FormatOf(format), null),
                _ => throw new InvalidOperationException($"{texture} has no colours."),
            };
        }

        return texture.Gpu.Name;
    }

    private uint DepthNameOf(RenderTexture texture)
    {
        if (texture.GpuDepth?.Device != this)
        {
            texture.GpuDepth = CreateTexture(
                texture, (InternalFormat.Depth24Stencil8, PixelFormat.DepthStencil, PixelType.UnsignedInt248), null);
        }

        return texture.GpuDepth.Name;
    }

    private unsafe GpuResource CreateTexture(
        Texture texture, (InternalFormat Stored, PixelFormat Given, PixelType Type) format, byte[]? texels)
    {
        uint name = m_Gl.GenTexture();
        m_Gl.ActiveTexture(TextureUnit.Texture0);
        m_Gl.BindTexture(TextureTarget.Texture2D, name);
        // Without this, BindTexture could skip a bind for the texture that was on unit 0 before.
        m_BoundTextures[0] = name;
        // A null array gives a null pointer, with which OpenGL reserves the memory but copies
        // nothing.
        fixed (byte* start = texels)
        {
            m_Gl.TexImage2D(
                TextureTarget.Texture2D, 0, format.Stored, (uint)texture.Width, (uint)texture.Height, 0, format.Given, format.Type, start);
        }

        m_UploadedBytes += texels?.Length ?? 0;
        if (texels == null)
        {
            // The memory may still hold another picture.
            TryClear(name, isDepth: format.Given == PixelFormat.DepthStencil);
        }

        if (HasMipMaps(texture))
        {
            m_Gl.GenerateMipmap(TextureTarget.Texture2D);
        }

        texture.AppliedSampling = (texture.FilterMode, texture.WrapMode);
        ApplySampling(texture);
        return Own(GpuResourceKind.Texture, name);
    }

    private void ApplySampling(Texture texture)
    {
        GLEnum filter = texture.FilterMode == FilterMode.Point ? GLEnum.Nearest : GLEnum.Linear;
        // Only shrinking may use mip maps. Asking for them on a texture without a chain would make
        // it incomplete, so HasMipMaps decides both here and at creation.
        GLEnum shrinking = filter == GLEnum.Linear && HasMipMaps(texture) ? GLEnum.LinearMipmapLinear : filter;
        int wrap = (int)(texture.WrapMode == WrapMode.Repeat ? GLEnum.Repeat : GLEnum.ClampToEdge);
        m_Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter, (int)shrinking);
        m_Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMagFilter, (int)filter);
        m_Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapS, wrap);
        m_Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapT, wrap);
    }

    // Without mip maps, a picture shown smaller than it is has rough edges and flickers when it moves.
    private static bool HasMipMaps(Texture texture) => texture is Texture2D { Format: TextureFormat.Rgba32 };

    /// <summary>
    /// Astc4x4 is uploaded as plain bytes, so its texels must arrive unpacked, four bytes each: 256
    /// x 256 takes 262,144 bytes, and RgbaHalf twice that.
    /// </summary>
    private static (InternalFormat Stored, PixelFormat Given, PixelType Type) FormatOf(TextureFormat format) => format switch
    {
        TextureFormat.Rgba32 or TextureFormat.RgbaByte or TextureFormat.Astc4x4 =>
            (InternalFormat.Rgba8, PixelFormat.Rgba, PixelType.UnsignedByte),
        TextureFormat.RgbaHalf => (InternalFormat.Rgba16f, PixelFormat.Rgba, PixelType.HalfFloat),
        _ => throw new NotSupportedException($"The device has no textures of format {format}."),
    };
}
