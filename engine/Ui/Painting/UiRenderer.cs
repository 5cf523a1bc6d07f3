using SkiaSharp;

namespace Engine.Ui;

/// <summary>Holds what a graphic of the same object draws, and how it was painted last.</summary>
[Requires(typeof(UiTransform))]
public sealed class UiRenderer : Component
{
    private Color m_Tint = Color.White;

    /// <summary>What fades multiply the graphic's colours by.</summary>
    public Color Tint
    {
        get => m_Tint;
        internal set
        {
            if (m_Tint != value)
            {
                m_Tint = value;
                MarkStale();
            }
        }
    }

    internal UiMesh Mesh { get; } = new();

    /// <summary>It has to be painted again though it may look the same to the rest.</summary>
    internal bool IsStale { get; set; } = true;

    internal SKMatrix Matrix { get; set; }

    /// <summary>Pixels of a canvas unit, whatever the objects themselves are scaled by.</summary>
    internal float CanvasScale { get; set; }

    internal SKRectI Clip { get; set; }

    /// <summary>The pixels that it has touched.</summary>
    internal SKRectI Bounds { get; set; }

    internal int Order { get; set; }

    internal long Pass { get; set; }

    internal void MarkStale()
    {
        IsStale = true;
        Loop.Ui.MarkChanged();
    }
}
