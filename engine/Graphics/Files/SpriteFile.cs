/*
 * Builds a sprite from a JSON file and the picture that it names. Read checks the scale before it
 * loads the texture, but the border only afterwards, because that must fit the texture's size.
 */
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
        // Written as a negated range so that NaN, for which each comparison is false, is refused
        // along with 0, negative numbers and infinity.
        if (sprite.m_TexelsPerUnit is not (> 0 and < float.PositiveInfinity))
        {
            throw new FormatException($"{file.Key}: \"texelsPerUnit\" must be more than 0.");
        }

        Texture2D texture = await file.Load<Texture2D>($"./{picture}");
        Vector4 border = sprite.m_Border;
        // X and Z share the width, Y and W the height. On a picture 64 texels wide, 40 and 30 are
        // refused, as 70 is too much.
        if (Vector4.LessThanAny(border, Vector4.Zero) || border.X + border.Z > texture.Width || border.Y + border.W > texture.Height)
        {
            throw new FormatException($"{file.Key}: The \"border\" doesn't fit a picture of {texture.Width} x {texture.Height} texels.");
        }

        return new Sprite(texture) { Border = border, TexelsPerUnit = sprite.m_TexelsPerUnit };
    }
}
