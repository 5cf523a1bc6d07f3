namespace Engine.Ui;

/// <summary>Holds what a graphic of the same object draws.</summary>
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

    /// <summary>Grows whenever it has to be painted again though it stays where it is.</summary>
    internal long Version { get; set; }

    internal void MarkStale()
    {
        Version++;
        Loop.Ui.MarkChanged();
    }
}
