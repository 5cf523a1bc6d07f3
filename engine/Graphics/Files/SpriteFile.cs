using System.Numerics;
using Engine.Assets;

namespace Engine.Graphics;

/// <summary>A JSON file beside a picture that tells how a sprite uses it: borders, and how many texels make a unit.</summary>
internal sealed class SpriteFile
{
    [Stored("picture")]
    private string? m_Picture;

    [Stored("border")]
    private Vector4 m_Border;

    [Stored("texelsPerUnit")]
    private float m_TexelsPerUnit = 100;

    public static async Task<Sprite> Read(AssetFile file)
    {
        SpriteFile sprite = await StoredFile.Read(file, new SpriteFile());
        string picture = sprite.m_Picture ?? throw new FormatException($"{file.Key}: The \"picture\" is missing.");
        return new Sprite(await file.Load<Texture2D>($"./{picture}")) { Border = sprite.m_Border, TexelsPerUnit = sprite.m_TexelsPerUnit };
    }
}
