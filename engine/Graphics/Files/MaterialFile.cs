/*
 * Builds a material from its JSON form. Read fills a MaterialFile, creates the material from the
 * shader named there, switches on the keywords and then passes each table of values through Set to
 * the matching setter. The shader has to come first, because it supplies the default render queue
 * and decides which keywords are valid.
 */
using System.Numerics;
using Engine.Assets;

namespace Engine.Graphics;

/// <summary>A material as JSON: its shader, and values by the names of the shader's properties.</summary>
internal sealed class MaterialFile
{
    [Stored("shader")]
    private Shader? m_Shader;

    [Stored("keywords")]
    private string[]? m_Keywords;

    /// <summary>
    /// Null means that the file doesn't say, so that a queue of 0 can still be told from a missing
    /// one.
    /// </summary>
    [Stored("renderQueue")]
    private int? m_RenderQueue;

    [Stored("instanced")]
    private bool m_IsInstanced = true;

    [Stored("textures")]
    private Dictionary<string, Texture?>? m_Textures;

    [Stored("floats")]
    private Dictionary<string, float>? m_Floats;

    [Stored("vectors")]
    private Dictionary<string, Vector4>? m_Vectors;

    [Stored("colors")]
    private Dictionary<string, Color>? m_Colors;

    public static async Task<Material> Read(AssetFile file)
    {
        MaterialFile stored = await StoredFile.Read(file, new MaterialFile());
        Shader shader = stored.m_Shader ?? throw new FormatException($"{file.Key}: The \"shader\" is missing.");
        var material = new Material(shader)
        {
            IsInstanced = stored.m_IsInstanced,
            RenderQueue = stored.m_RenderQueue ?? shader.RenderQueue,
        };
        foreach (string keyword in stored.m_Keywords ?? [])
        {
            // A mask of 0 means that the shader doesn't know the keyword. A misspelt one thus
            // fails the load and doesn't go unnoticed.
            material.EnableKeyword(shader.MaskOf(keyword) != 0
                ? keyword
                : throw new FormatException($"{file.Key}: The shader {shader.Name} has no keyword \"{keyword}\"."));
        }

        Set(stored.m_Textures, material.SetTexture);
        Set(stored.m_Floats, material.SetFloat);
        Set(stored.m_Vectors, material.SetVector);
        Set(stored.m_Colors, material.SetColor);
        return material;
    }

    /// <summary>
    /// A table missing from the file is null and sets nothing, which leaves those properties to the
    /// globals or the shader's defaults when drawing.
    /// </summary>
    private static void Set<T>(Dictionary<string, T>? values, Action<int, T> set)
    {
        foreach ((string property, T value) in values ?? [])
        {
            set(ShaderProperty.ToId(property), value);
        }
    }
}
