/*
 * Backs one immediate-mode call with an ordinary image, a text on top of it and, for buttons, a
 * button component. ImmediateGui keeps the control from pass to pass, calls Show each time to
 * rewrite its place and look, and then TakeClick if it is a button. Clicks come in through the
 * button's listener and add up in m_Clicks until a pass takes them.
 */
using System.Numerics;

namespace Engine.Ui;

/// <summary>What shows one call of the immediate-mode GUI, for as long as each pass repeats the call.</summary>
internal sealed class GuiControl
{
    private readonly Image m_Face;
    private readonly Text m_Text;
    private readonly Button? m_Button;
    private int m_Clicks;

    public GuiControl(Transform canvas, bool isButton)
    {
        m_Face = Add<Image>(canvas);
        m_Face.Type = ImageType.Sliced;
        m_Face.RaycastTarget = isButton;
        // Anchors and pivot at (0, 1) make the canvas's top left corner the origin, which Show
        // relies on when it negates Y.
        m_Face.UiTransform.AnchorMin = m_Face.UiTransform.AnchorMax = m_Face.UiTransform.Pivot = Vector2.UnitY;
        m_Text = Add<Text>(m_Face.Transform);
        m_Text.Alignment = TextAlign.MiddleCenter;
        // Only the face decides whether pointers hit, so labels and boxes let them through.
        m_Text.RaycastTarget = false;
        m_Text.UiTransform.Fill();
        if (isButton)
        {
            m_Button = m_Face.Owner.AddComponent<Button>();
            m_Button.OnClick.AddListener(() => m_Clicks++);
        }
    }

    public bool IsButton => m_Button != null;

    public void Show(Rect area, string text, GuiStyle style)
    {
        m_Face.UiTransform.AnchoredPosition = new Vector2(area.X, -area.Y);
        m_Face.UiTransform.SizeDelta = area.Size;
        m_Face.Sprite = style.Sprite;
        m_Face.Color = m_Face.Loop.Ui.Selection.Selected == m_Face.Owner ? style.SelectedFace : style.Face;
        m_Text.Text = text;
        m_Text.FontSize = style.FontSize;
        m_Text.Color = style.TextColor;
    }

    /// <summary>One click is reported per pass; a second click in the same frame waits for the next pass.</summary>
    public bool TakeClick()
    {
        bool isClicked = m_Clicks > 0;
        m_Clicks -= isClicked ? 1 : 0;
        return isClicked;
    }

    public void Destroy() => m_Face.Owner.DestroyNow();

    private static T Add<T>(Transform parent) where T : Graphic
    {
        T graphic = new SceneObject(typeof(T).Name).AddComponent<T>();
        graphic.Transform.SetParent(parent, keepWorldPlacement: false);
        return graphic;
    }
}
