using Engine.Assets;
using SkiaSharp;

namespace Engine.Graphics;

/// <summary>
/// How surfaces are coloured: on the graphics device by GLSL passes, in the UI by a filter over the picture's colours.
/// A shader asset is one or the other.
/// </summary>
public sealed class Shader : EngineObject
{
    private readonly string[] m_Keywords;

    private Shader(string name, ShaderSource source)
    {
        Name = name;
        Source = source.Code;
        RenderQueue = source.RenderQueue;
        Passes = source.Passes;
        Defaults = source.Defaults;
        m_Keywords = source.Keywords;
    }

    private Shader(string name, SKColorFilter filter)
        : this(name, ShaderSource.Empty) => UiFilter = filter;

    /// <summary>Up to 2500 for opaque surfaces, from 2501 for transparent ones.</summary>
    public int RenderQueue { get; }

    /// <summary>What the UI's painter applies to a picture drawn with this shader; none in a GLSL shader or a destroyed one.</summary>
    public SKColorFilter? UiFilter { get; private set; }

    internal ShaderPass[] Passes { get; }

    internal string Source { get; }

    internal PropertyBlock Defaults { get; }

    internal IReadOnlyList<string> Keywords => m_Keywords;

    /// <param name="name">For messages.</param>
    /// <param name="text">GLSL 330 with the head that <see cref="ShaderSource"/> tells.</param>
    /// <exception cref="FormatException">The head is wrong.</exception>
    public static Shader FromGlsl(string name, string text) => ShaderSource.Parse(name, text) is { Included: null } source
        ? new Shader(name, source)
        : throw new FormatException($"Shader '{name}' includes another, which only an asset's file can.");

    /// <param name="name">For messages.</param>
    /// <param name="text">A function <c>half4 main(half4 color)</c> from a picture's premultiplied colour to the one shown.</param>
    /// <exception cref="FormatException">The function doesn't compile.</exception>
    public static Shader FromUiFilter(string name, string text)
    {
        using SKRuntimeEffect effect = SKRuntimeEffect.CreateColorFilter(text, out string? errors)
            ?? throw new FormatException($"UI shader '{name}' doesn't compile: {errors}");
        return new Shader(name, effect.ToColorFilter());
    }

    internal uint MaskOf(string keyword) => Array.IndexOf(m_Keywords, keyword) is >= 0 and var index ? 1u << index : 0;

    protected override void OnDestroy()
    {
        UiFilter?.Dispose();
        UiFilter = null;
        foreach (ShaderPass pass in Passes)
        {
            foreach ((_, GpuProgram? program) in pass.Programs.Values)
            {
                program?.Resource.Release();
            }

            pass.Programs.Clear();
        }
    }

    [AssetReader(".glsl")]
    private static async Task<Shader> ReadGlsl(AssetFile file)
    {
        var source = ShaderSource.Parse(file.Key, file.Text);
        Shader? included = source.Included is { } name ? await file.Load<Shader>(name) : null;
        return new Shader(file.Key, included == null ? source : source with { Code = $"{source.Code}\n#line 1 1\n{included.Source}" });
    }

    [AssetReader(".sksl")]
    private static Shader ReadUiFilter(AssetFile file) => FromUiFilter(file.Key, file.Text);
}
