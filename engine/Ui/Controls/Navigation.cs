namespace Engine.Ui;

public enum NavigationMode : byte
{
    /// <summary>Keys and game pads never move the selection to or from this control.</summary>
    None,

    /// <summary>To the nearest control in the direction of the key.</summary>
    Automatic,

    /// <summary>To those that are named.</summary>
    Explicit,
}

public enum NavigationDirection : byte
{
    Left,
    Right,
    Up,
    Down,
}

/// <summary>Where keys and game pads lead from a control.</summary>
[Storable]
public sealed class Navigation
{
    [Stored("mode")]
    private NavigationMode m_Mode = NavigationMode.Automatic;

    [Stored("left")]
    private Selectable? m_Left;

    [Stored("right")]
    private Selectable? m_Right;

    [Stored("up")]
    private Selectable? m_Up;

    [Stored("down")]
    private Selectable? m_Down;

    public NavigationMode Mode { get => m_Mode; set => m_Mode = value; }

    public Selectable? Left { get => m_Left; set => m_Left = value; }

    public Selectable? Right { get => m_Right; set => m_Right = value; }

    public Selectable? Up { get => m_Up; set => m_Up = value; }

    public Selectable? Down { get => m_Down; set => m_Down = value; }

    internal Selectable? Named(NavigationDirection direction) => direction switch
    {
        NavigationDirection.Left => m_Left,
        NavigationDirection.Right => m_Right,
        NavigationDirection.Up => m_Up,
        _ => m_Down,
    };
}
