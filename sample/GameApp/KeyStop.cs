using CustomUi;
using Engine;
using Engine.Input;
using Engine.Ui;

namespace GameApp;

/// <summary>Makes the object's button reachable by keys and game pads, and scrolls it into view if it is a row of a list.</summary>
public sealed class KeyStop : Component, ISelectTarget
{
    public void OnSelect()
    {
        // A pointer press also selects; don't scroll the list away under the pointer.
        if (Loop.Input.Touches.Count == 0 && Owner.GetComponentInParent<ScrollRect>() is { Content.Children.Count: > 1 and int rows } list)
        {
            // With rows of equal height, scrolling to index / (rows - 1) always shows that row in full.
            list.NormalizedPosition = list.NormalizedPosition with { Y = 1 - (Transform.SiblingIndex / (rows - 1f)) };
        }
    }

    public void OnDeselect()
    {
    }

    protected override void OnStart() => GetComponent<CustomButton>()!.Navigation.Mode = NavigationMode.Automatic;
}
