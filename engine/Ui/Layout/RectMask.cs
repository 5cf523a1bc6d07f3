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
        // The one that replaces it may be there already.
        if (Transform is UiTransform transform && transform.Mask == this)
        {
            transform.Mask = null;
            Loop.Ui.MarkChanged();
        }
    }
}
