namespace Engine.Ui;

/// <summary>Hides what its children draw outside its rectangle, and keeps pointers off it.</summary>
[Requires(typeof(UiTransform))]
public sealed class RectMask : Component
{
    protected override void OnEnable()
    {
        ((UiTransform)Transform).Mask = this;
        Loop.Ui.MarkChanged();
    }

    protected override void OnDisable()
    {
        ((UiTransform)Transform).Mask = null;
        Loop.Ui.MarkChanged();
    }
}
