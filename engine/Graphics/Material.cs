using System.Numerics;
using Engine.Assets;

namespace Engine.Graphics;

/// <summary>A shader with the values and keywords that one kind of surface wants.</summary>
public sealed class Material : EngineObject
{
    private int? m_RenderQueue;

    public Material(Shader shader)
    {
        Shader = shader;
        Name = shader.Name;
    }

    public Material(Material source)
    {
        Shader = source.Shader;
        Name = source.Name;
        Keywords = source.Keywords;
        m_RenderQueue = source.m_RenderQueue;
        IsInstanced = source.IsInstanced;
        Properties.CopyFrom(source.Properties);
    }

    public static int MainTexture { get; } = ShaderProperty.ToId("_MainTex");

    public Shader Shader { get; }

    /// <summary>Whether renderers that share the material may be drawn together.</summary>
    public bool IsInstanced { get; set; } = true;

    /// <summary>The shader's, unless set.</summary>
    public int RenderQueue
    {
        get => m_RenderQueue ?? Shader.RenderQueue;
        set => m_RenderQueue = value;
    }

    public Texture? Texture
    {
        get => GetTexture(MainTexture);
        set => SetTexture(MainTexture, value);
    }

    /// <summary>
    /// Called at each draw for an array that is longer than the shader's, with the property's id and the shader's length.
    /// Returning true replaces the device's own error, which can name only the material.
    /// </summary>
    public Func<int, int, bool>? ReportOverflow { get; set; }

    internal PropertyBlock Properties { get; } = new();

    /// <summary>One bit for each of the shader's keywords that is on.</summary>
    internal uint Keywords { get; private set; }

    public void SetFloat(int id, float value) => Properties.SetFloat(id, value);

    public void SetVector(int id, Vector4 value) => Properties.SetVector(id, value);

    public void SetColor(int id, Color value) => Properties.SetColor(id, value);

    public void SetVectorArray(int id, ReadOnlySpan<Vector4> values) => Properties.SetVectorArray(id, values);

    public void SetTexture(int id, Texture? value) => Properties.SetTexture(id, value);

    public float GetFloat(int id) => Properties.GetFloat(id);

    public Vector4 GetVector(int id) => Properties.GetVector(id);

    public Texture? GetTexture(int id) => Properties.GetTexture(id);

    /// <summary>A keyword that the shader doesn't know changes nothing.</summary>
    public void EnableKeyword(string keyword) => Keywords |= Shader.MaskOf(keyword);

    public void DisableKeyword(string keyword) => Keywords &= ~Shader.MaskOf(keyword);

    public bool IsKeywordEnabled(string keyword) => (Keywords & Shader.MaskOf(keyword)) != 0;

    [AssetReader(".material.json")]
    private static Task<Material> Read(AssetFile file) => MaterialFile.Read(file);
}
