/*
 * Resizes its own rectangle to the preferred size of its content, on those axes whose fit asks for
 * it. Enabling registers it with its transform, the layout pass then calls Arrange once per axis,
 * and a changed fit marks the UI as changed.
 */
namespace Engine.Ui;

public enum SizeFit : byte
{
    Unconstrained,
    PreferredSize,
}

/// <summary>Makes the object's rectangle as large as its content wants.</summary>
[Requires(typeof(UiTransform))]
public sealed class ContentSizeFitter : Component, ILayoutController
{
    [Stored("horizontalFit")]
    private SizeFit m_HorizontalFit;

    [Stored("verticalFit")]
    private SizeFit m_VerticalFit;

    public SizeFit HorizontalFit
    {
        get => m_HorizontalFit;
        set
        {
            m_HorizontalFit = value;
            Loop.Ui.MarkChanged();
        }
    }

    public SizeFit VerticalFit
    {
        get => m_VerticalFit;
        set
        {
            m_VerticalFit = value;
            Loop.Ui.MarkChanged();
        }
    }

    void ILayoutController.Arrange(Axis axis)
    {
        if (Fits(axis))
        {
            var transform = (UiTransform)Transform;
            // Only the given axis is written, so the height is measured with the width already
            // set.
            transform.Size = transform.Size.With(axis, transform.PreferredSize(axis));
        }
    }

    /// <summary>
    /// Layout groups ask this too, because they place a child before its own fitter has run.
    /// </summary>
    internal bool Fits(Axis axis) => (axis == Axis.Horizontal ? m_HorizontalFit : m_VerticalFit) == SizeFit.PreferredSize;

    // Before a group on the same object, which shares out the size found here.
    protected override void OnEnable() => ((UiTransform)Transform).AddLayoutController(this, first: true);

    protected override void OnDisable() => ((UiTransform)Transform).RemoveLayoutController(this);
}
