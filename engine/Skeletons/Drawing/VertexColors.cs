using System.Numerics;
using Engine.Graphics;

namespace Engine.Skeletons;

/// <summary>The colours of an attachment's vertices. With premultiplied alpha, an additive slot is drawn with alpha 0.</summary>
public static class VertexColors
{
    public static Color32 Light(Slot slot, TexturedAttachment attachment, bool premultiplied, bool additiveKeepsAlpha = false)
    {
        Color color = slot.Skeleton.Color * slot.Color * attachment.Color;
        byte alpha = (byte)(int)(color.A * 255);
        float scale = premultiplied ? alpha : 255;
        return new Color32((byte)(int)(color.R * scale), (byte)(int)(color.G * scale), (byte)(int)(color.B * scale),
            premultiplied && slot.IsAdditive && !additiveKeepsAlpha ? (byte)0 : alpha);
    }

    /// <summary>The slot's dark colour, for texture channels 1 and 2.</summary>
    public static (Vector2 RedGreen, Vector2 BlueAlpha) Dark(Slot slot, TexturedAttachment attachment, bool premultiplied)
    {
        Color dark = slot.DarkColor;
        float alpha = premultiplied ? slot.Skeleton.Color.A * slot.Color.A * attachment.Color.A : 1;
        return (new Vector2(dark.R, dark.G) * alpha, new Vector2(dark.B * alpha, premultiplied && slot.IsAdditive ? 0 : alpha));
    }
}
