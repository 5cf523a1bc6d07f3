using System.Globalization;

namespace Engine.Graphics;

/// <summary>
/// Reads a shader file: GLSL 330 whose pragmas are the head.
/// <code>
/// #pragma queue 3000
/// #pragma keywords _GLOW _OUTLINE
/// #pragma default Glow 0.5
/// #pragma include ./Other
/// #pragma pass SRPDefaultUnlit blend=premultiplied depth=test color=on
/// </code>
/// The code is compiled with VERTEX or FRAGMENT defined, with PASS_ and the pass's tag, and with each keyword that is on.
/// Blending is off, alpha, premultiplied or additive; depth is on (test and write), test or off.
/// Per-instance inputs are vertex inputs named like the property; ObjectToWorld is one of them.
/// A default is a number for an input that nobody sets. The code of an included shader follows the own, without its head.
/// </summary>
internal sealed record ShaderSource(int RenderQueue, string[] Keywords, ShaderPass[] Passes, string Code)
{
    private const int DefaultQueue = 2000;

    public static ShaderSource Empty { get; } = new(DefaultQueue, [], [], "");

    public PropertyBlock Defaults { get; private init; } = new();

    /// <summary>The name of the shader asset whose code is still to be added.</summary>
    public string? Included { get; private init; }

    public static ShaderSource Parse(string name, string text)
    {
        int queue = DefaultQueue;
        string[] keywords = [];
        var passes = new List<ShaderPass>();
        var defaults = new PropertyBlock();
        string? included = null;
        int lineNumber = 0;
        foreach (ReadOnlySpan<char> line in text.AsSpan().EnumerateLines())
        {
            lineNumber++;
            if (!line.StartsWith("#pragma "))
            {
                continue;
            }

            string[] words = line.ToString().Split(' ', StringSplitOptions.RemoveEmptyEntries);
            switch (words)
            {
                case [_, "queue", var number] when int.TryParse(number, CultureInfo.InvariantCulture, out int parsed):
                    queue = parsed;
                    break;
                case [_, "keywords", .. var listed] when listed.Length <= 32:
                    keywords = listed;
                    break;
                case [_, "default", var input, var number] when float.TryParse(number, CultureInfo.InvariantCulture, out float value):
                    defaults.SetFloat(ShaderProperty.ToId(input), value);
                    break;
                case [_, "include", var other] when included == null:
                    included = other;
                    break;
                case [_, "pass", var tag, .. var settings]:
                    passes.Add(ParsePass(tag, settings) ?? throw Wrong(line));
                    break;
                default:
                    throw Wrong(line);
            }
        }

        if (passes.Count == 0)
        {
            throw new FormatException($"Shader '{name}' has no pass.");
        }

        return new ShaderSource(queue, keywords, [.. passes], text) { Defaults = defaults, Included = included };

        FormatException Wrong(ReadOnlySpan<char> line) => new($"Shader '{name}', line {lineNumber}: '{line}' isn't understood.");
    }

    private static ShaderPass? ParsePass(string tag, string[] settings)
    {
        BlendMode blend = BlendMode.Off;
        (bool tests, bool writes, bool colors) = (true, true, true);
        foreach (string setting in settings)
        {
            switch (setting.Split('='))
            {
                case ["blend", var mode] when Enum.TryParse(mode, true, out blend):
                    break;
                case ["depth", "on"]:
                    (tests, writes) = (true, true);
                    break;
                case ["depth", "test"]:
                    (tests, writes) = (true, false);
                    break;
                case ["depth", "off"]:
                    (tests, writes) = (false, false);
                    break;
                case ["color", "on"]:
                    colors = true;
                    break;
                case ["color", "off"]:
                    colors = false;
                    break;
                default:
                    return null;
            }
        }

        return new ShaderPass { Tag = tag, Blend = blend, TestsDepth = tests, WritesDepth = writes, WritesColor = colors };
    }
}
