using System.Numerics;

namespace Engine.Ui;

/// <summary>What a layout group is to know of an object, beyond its content.</summary>
[Requires(typeof(UiTransform))]
public sealed class LayoutHint : Component, ILayoutSize
{
    [Stored("preferredSize")]
    private Vector2 m_PreferredSize = new(-1);

    [Stored("flexible")]
    private Vector2 m_Flexible;

    [Stored("ignoresLayout")]
    private bool m_IgnoresLayout;

    /// <summary>Below 0: as the content wants.</summary>
    public Vector2 Preferred
    {
        get => m_PreferredSize;
        set => Set(ref m_PreferredSize, value);
    }

    /// <summary>Its share of the room that is left over, against the others' shares.</summary>
    public Vector2 Flexible
    {
        get => m_Flexible;
        set => Set(ref m_Flexible, value);
    }

    /// <summary>The group passes over it.</summary>
    public bool IgnoresLayout
    {
        get => m_IgnoresLayout;
        set => Set(ref m_IgnoresLayout, value);
    }

    public float PreferredSize(Axis axis) => m_PreferredSize.Along(axis);

    protected override void OnEnable() => Loop.Ui.MarkChanged();

    protected override void OnDisable() => Loop.Ui.MarkChanged();

    private void Set<T>(ref T field, T value)
    {
        field = value;
        Loop.Ui.MarkChanged();
    }
}
