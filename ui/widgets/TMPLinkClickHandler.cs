/*
 * Turns a click on a rich-text label into an event that carries the link under the pointer.
 */
using Engine;
using Engine.Ui;

namespace CustomUi;

/// <summary>Tells which link of a rich-text label was clicked.</summary>
[Requires(typeof(RichText))]
public class TMPLinkClickHandler : Component, IClickTarget
{
    [Stored]
    public EngineEvent<LinkInfo>? OnLinkClick = new();

    private RichText? m_Label;

    public void OnPointerClick(PointerEvent pointer)
    {
        // Until OnStart has found the label, the result is -1, which counts as no link.
        int link = m_Label?.FindLink(pointer.Position) ?? -1;
        if (link >= 0)
        {
            OnLinkClick?.Invoke(m_Label!.Links[link]);
        }
    }

    protected override void OnStart() => m_Label = GetComponent<RichText>();
}
