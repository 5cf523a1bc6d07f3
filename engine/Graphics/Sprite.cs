using System.Numerics;
using Engine.Assets;
using SkiaSharp;

namespace Engine.Graphics;

/// <summary>A rectangular part of a texture, with what is needed to place and stretch it.</summary>
public sealed class Sprite : EngineObject
{
    public Sprite(Texture2D texture)
        : this(texture, new Rect(0, 0, texture.Width, texture.Height))
    {
    }

    /// <param name="texture">The picture that it is part of.</param>
    /// <param name="rect">In texels, from the texture's bottom left corner.</param>
    public Sprite(Texture2D texture, Rect rect)
    {
        if (rect.X < 0 || rect.Y < 0 || rect.X + rect.Width > texture.Width || rect.Y + rect.Height > texture.Height)
        {
            throw new ArgumentException($"{rect} reaches beyond the texture of {texture.Width} x {texture.Height} texels.", nameof(rect));
        }

        Texture = texture;
        Rect = rect;
        Name = texture.Name;
    }

    public Texture2D Texture { get; }

    public Rect Rect { get; }

    /// <summary>The point that stands at the object's place, as parts of the width and height.</summary>
    public Vector2 Pivot { get; init; } = new(0.5f, 0.5f);

    /// <summary>What a sliced image doesn't stretch: left, bottom, right and top, in texels.</summary>
    public Vector4 Border { get; init; }

    /// <summary>How many texels make one unit of the world.</summary>
    public float TexelsPerUnit { get; init; } = 100;

    /// <summary>It was destroyed, or its texture was.</summary>
    internal bool IsGone => IsDestroyed || Texture.IsDestroyed;

    /// <summary>The rectangle as a canvas counts it, from the top.</summary>
    public SKRect ImageRect => SKRect.Create(Rect.X, Texture.Height - Rect.Y - Rect.Height, Rect.Width, Rect.Height);

    [AssetReader(".png", ".jpg", ".webp")]
    private static async Task<Sprite> ReadPicture(AssetFile file) => new(await file.LoadAs<Texture2D>());

    [AssetReader(".sprite.json")]
    private static Task<Sprite> Read(AssetFile file) => SpriteFile.Read(file);
}
