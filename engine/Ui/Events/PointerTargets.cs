using Engine.Input;

namespace Engine.Ui;

// Components take events by these interfaces. An event goes to the object under the pointer or else to the nearest one
// above it that takes it, and there to every enabled component that does.

/// <summary>Gets a press, and its end wherever the pointer is by then.</summary>
public interface IPressTarget
{
    void OnPointerDown(PointerEvent pointer);

    void OnPointerUp(PointerEvent pointer);
}

/// <summary>Gets a press and release over the same object, after the release.</summary>
public interface IClickTarget
{
    void OnPointerClick(PointerEvent pointer);
}

/// <summary>Hears when a pointer comes over the object, or one below it, and when it goes.</summary>
public interface IHoverTarget
{
    void OnPointerEnter(PointerEvent pointer);

    void OnPointerExit(PointerEvent pointer);
}

/// <summary>Follows a pressed pointer that moves. A drag that has begun is no click any more.</summary>
public interface IDragTarget
{
    void OnDragBegin(PointerEvent pointer);

    void OnDrag(PointerEvent pointer);

    void OnDragEnd(PointerEvent pointer);
}

public interface IWheelTarget
{
    void OnWheel(PointerEvent pointer);
}

/// <summary>Hears when it gets and loses the keyboard.</summary>
public interface ISelectTarget
{
    void OnSelect();

    void OnDeselect();
}

/// <summary>Gets the confirming key while it has the keyboard.</summary>
public interface ISubmitTarget
{
    void OnSubmit();
}

/// <summary>Gets keys and typed text while it has the keyboard, before they move the selection.</summary>
public interface IKeyTarget
{
    /// <summary>False leaves the key to others.</summary>
    bool OnKey(in InputEvent input);
}
