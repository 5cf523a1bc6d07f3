using CustomUi;
using Engine;
using Engine.Input;
using Engine.Ui;

namespace GameApp;

/// <summary>Lets keys and game pads reach the object's button, which by itself takes only the pointer, also in a list of rows.</summary>
public sealed class KeyStop : Component, ISelectTarget
{
    public void OnSelect()
    {
        // A press selects too, and nothing is to move under it.
        if (Loop.Input.Touches.Count == 0 && Owner.GetComponentInParent<ScrollRect>() is { Content.Children.Count: > 1 and int rows } list)
        {
            // Among equal rows, the share of those before it is a place from which it is seen whole.
            list.NormalizedPosition = list.NormalizedPosition with { Y = 1 - (Transform.SiblingIndex / (rows - 1f)) };
        }
    }

    public void OnDeselect()
    {
    }

    protected override void OnStart() => GetComponent<CustomButton>()!.Navigation.Mode = NavigationMode.Automatic;
}
