/*
 * Turns the factory's plain controls into styled ones that fill a slot. A builder picks a set of
 * sprites, has the factory create the control and passes it to Place, which parents it and gives
 * it the common look. The builder then adjusts single parts with Paint and Inset; this has to come
 * after Place, which would overwrite the text styles. Slots need their final size before a slider
 * or toggle is built, as these measure parts by the slot's height.
 */
using System.Numerics;
using CustomUi;
using Engine;
using Engine.Graphics;
using Engine.Ui;
using Theme;
using VariableBinding;
using static CustomUi.CustomDefaultControls;

namespace GameApp;

/// <summary>Has the factory build controls, each to fill a slot of the scene, and gives them the game's look.</summary>
internal sealed class ControlKit : IBindableClass
{
    private const float TextMargin = 14;
    private const float BarWidth = 8;
    private const float OptionHeight = 40;

    [BindableField]
    private Sprite m_Round = null!;

    [BindableField]
    private Sprite m_RoundSmall = null!;

    [BindableField]
    private Sprite m_Circle = null!;

    [BindableField]
    private Sprite m_Check = null!;

    [BindableField]
    private Sprite m_Arrow = null!;

    /// <summary>
    /// Makes a changed copy of Thin: the backgrounds get m_Round, while knob, check mark and arrow
    /// stay the same.
    /// </summary>
    private CustomDefaultControls.Resources Thick => Thin with { standard = m_Round, background = m_Round, inputField = m_Round };

    private CustomDefaultControls.Resources Thin =>
        new() { standard = m_RoundSmall, background = m_RoundSmall, knob = m_Circle, checkmark = m_Check, dropdown = m_Arrow };

    /// <summary>The custom buttons and toggles are made for touch, and turn key navigation off by default.</summary>
    public static void AllowKeys(Selectable control) => control.Navigation.Mode = NavigationMode.Automatic;

    public Image Panel(UiTransform slot) => Place<Image>(CreatePanel(Thick), slot);

    public Image Image(UiTransform slot) => Place<Image>(CreateImage(Thin), slot);

    public RawImage RawImage(UiTransform slot) => Place<RawImage>(CreateRawImage(Thin), slot);

    public Text Text(UiTransform slot, float size, TextAlign alignment)
    {
        Text text = Place<Text>(CreateText(Thin), slot);
        // Replaces the size that Place has just set.
        text.FontSize = size;
        text.Alignment = alignment;
        return text;
    }

    public Button Button(UiTransform slot, string textKey)
    {
        Button button = Place<Button>(CreateButton(Thick), slot);
        Paint(button, Palette.Accent);
        Text label = button.Owner.GetComponentInChildren<Text>()!;
        (label.Text, label.Color, label.FontStyle) = (UIUtil.Lang(textKey), Palette.Card, FontStyle.Bold);
        return button;
    }

    public InputField InputField(UiTransform slot, string hintKey)
    {
        InputField field = Place<InputField>(CreateInputField(Thick), slot);
        Paint(field, Palette.Sand);
        var hint = (Text)field.Placeholder!;
        (hint.Text, hint.Color, hint.FontStyle) = (UIUtil.Lang(hintKey), Palette.Muted, FontStyle.Normal);
        Inset(hint, TextMargin);
        Inset(field.TextComponent!, TextMargin);
        return field;
    }

    public Dropdown Dropdown(UiTransform slot, string optionsKey)
    {
        Dropdown dropdown = Place<Dropdown>(CreateDropdown(Thick), slot);
        // Drops any options the factory has put in. The list is changed directly, so the caption
        // has to be refreshed afterwards.
        dropdown.Options.Clear();
        dropdown.Options.AddRange(ListOf(optionsKey));
        dropdown.RefreshShownValue();
        Paint(dropdown, Palette.Sand);
        Inset(dropdown.CaptionText!, TextMargin);
        Paint(dropdown.Transform.Find("Arrow")!, Palette.Muted).AnchoredPosition = new Vector2(-24, 0);

        UiTransform list = Paint(dropdown.Template!, Palette.Mist);
        // Leaves the height of one more option to spare: with four options, the list is 5 * 40 =
        // 200 high.
        list.SizeDelta = new Vector2(0, (dropdown.Options.Count + 1) * OptionHeight);
        // The search includes inactive objects, as the template may be turned off while the
        // dropdown is closed.
        Toggle item = list.Owner.GetComponentInChildren<Toggle>(includeInactive: true)!;
        item.UiTransform.SizeDelta = new Vector2(0, OptionHeight);
        ((UiTransform)item.Transform.Parent!).SizeDelta = new Vector2(0, OptionHeight + 8);
        // The row's own background is made invisible, so that the list's color shows through.
        Paint(item.TargetGraphic!, Color.Clear);
        Paint(item.Graphic!, Palette.Accent).AnchoredPosition = new Vector2(24, 0);
        // Leaves room for the check mark, which sits at 24.
        Inset(dropdown.ItemText!, 44);
        return dropdown;
    }

    public Slider Slider(UiTransform slot)
    {
        Slider slider = Place<Slider>(CreateSlider(Thin), slot);
        Paint(slider.Transform.Find("Background")!, Palette.Sand);
        Paint(slider.FillRect!, Palette.Gold);
        // Makes the handle as wide as the slot is high, so a slot 30 high gets a handle 30 wide.
        Paint(slider.HandleRect!, Palette.Accent).SizeDelta = new Vector2(slot.Size.Y, 0);
        return slider;
    }

    public Scrollbar Scrollbar(UiTransform slot)
    {
        Scrollbar bar = Place<Scrollbar>(CreateScrollbar(Thin), slot);
        Paint(bar, Palette.Sand);
        Paint(bar.HandleRect!, Palette.Accent);
        return bar;
    }

    public Toggle Toggle(UiTransform slot, string textKey)
    {
        Toggle toggle = Place<Toggle>(CreateToggle(Thin), slot);
        UiTransform box = Paint(toggle.TargetGraphic!, Palette.Sand);
        // The box is a square of the slot's height. In a slot 40 high it measures 40 by 40 and
        // sits at (20, -20), and the label starts at 50, ten past the box.
        box.SizeDelta = new Vector2(slot.Size.Y);
        box.AnchoredPosition = new Vector2(slot.Size.Y, -slot.Size.Y) / 2;
        Paint(toggle.Graphic!, Palette.Leaf);
        Text label = toggle.Owner.GetComponentInChildren<Text>()!;
        label.Text = UIUtil.Lang(textKey);
        Inset(label, slot.Size.Y + 10);
        return toggle;
    }

    /// <summary>Holds one text, which makes it as long as it needs.</summary>
    public ScrollRect ScrollView(UiTransform slot, out Text text)
    {
        ScrollRect view = Place<ScrollRect>(CreateScrollView(Thick), slot);
        Paint(view, Palette.Paper);
        view.Horizontal = false;
        Scrollbar bar = view.VerticalScrollbar!;
        // The negative height makes the bar 28 shorter than the view it stretches along, which
        // leaves 14 free at each end.
        Paint(bar, Palette.Sand).SizeDelta = new Vector2(BarWidth, -2 * TextMargin);
        bar.UiTransform.AnchoredPosition = new Vector2(-BarWidth, -TextMargin);
        Paint(bar.HandleRect!, Palette.Muted);

        // The layout group passes on the text's preferred height with the padding, and the fitter
        // gives the content that height, so a longer text makes more to scroll.
        VerticalLayoutGroup layout = view.Content!.Owner.AddComponent<VerticalLayoutGroup>();
        layout.Padding = new Vector4(TextMargin, BarWidth, TextMargin, BarWidth);
        layout.ControlsWidth = layout.ControlsHeight = true;
        view.Content.Owner.AddComponent<ContentSizeFitter>().VerticalFit = SizeFit.PreferredSize;
        // The content serves as the slot here, so the text goes through Place like a control of
        // its own.
        text = Text(view.Content, TypeScale.Caption, TextAlign.UpperLeft);
        text.LineSpacing = 1.2f;
        return view;
    }

    /// <summary>The tabs that are shown share the slot's width; the first is selected.</summary>
    public LayoutTabGroup Tabs(UiTransform slot, string titlesKey, Action<int> changed)
    {
        HorizontalTabGroup tabs = Place<HorizontalTabGroup>(CreateHorizontalTabGroup(Thick), slot);
        Paint(tabs.scrollRect!, Palette.Sand);
        // The content stops fitting itself to its tabs and fills the view instead, so that the
        // layout group can share out the full width.
        tabs.contentSizeFitter!.HorizontalFit = SizeFit.Unconstrained;
        tabs.content!.Fill();
        HorizontalLayoutGroup layout = tabs.horizontalLayoutGroup!;
        layout.ControlsWidth = layout.ControlsHeight = layout.ExpandsWidth = layout.ExpandsHeight = true;

        string[] titles = ListOf(titlesKey);
        // Both listeners are added before RebuildTabs, so that they are in place for whatever it
        // raises.
        tabs.onTabRefresh.AddListener((index, tab, selected) =>
        {
            // Place allows keys on a control's root alone, so the tabs' buttons need it here.
            AllowKeys(tab.GetComponent<Button>()!);
            Paint(tab, selected ? Palette.Ink : Color.Clear);
            Text label = tab.Owner.GetComponentInChildren<Text>(includeInactive: true)!;
            (label.Text, label.Color) = (titles[index], selected ? Palette.Card : Palette.Ink);
        });
        tabs.onTabChange.AddListener((index, _) => changed(index));
        tabs.RebuildTabs(titles.Length, defaultSelection: 0);
        return tabs;
    }

    /// <summary>
    /// Titles and options are stored as one text with bars in between: "a|b|c" gives three.
    /// </summary>
    private static string[] ListOf(string key) => UIUtil.Lang(key).Split('|');

    /// <summary>
    /// Returns the control's T, which must sit on its root. Texts under inactive objects are styled
    /// too, so that a dropdown's hidden rows aren't left out. The size and color set here are
    /// defaults, which the builders may replace afterwards.
    /// </summary>
    private static T Place<T>(SceneObject control, UiTransform slot) where T : Component
    {
        control.Transform.SetParent(slot, keepWorldPlacement: false);
        ((UiTransform)control.Transform).Fill();
        foreach (Text text in control.GetComponentsInChildren<Text>(includeInactive: true))
        {
            (text.FontSize, text.Color) = (TypeScale.Body, Palette.Ink);
        }

        if (control.TryGetComponent(out Selectable? selectable))
        {
            AllowKeys(selectable);
        }

        return control.GetComponent<T>()!;
    }

    /// <summary>
    /// The part must have a graphic of its own. Its transform is returned so that the caller can
    /// place or size the part in the same statement.
    /// </summary>
    private static UiTransform Paint(Component part, Color color)
    {
        Graphic graphic = part.GetComponent<Graphic>()!;
        graphic.Color = color;
        return graphic.UiTransform;
    }

    /// <summary>
    /// The left margin varies to leave room for a box or a check mark, while the right one is
    /// fixed. This also replaces the text's alignment.
    /// </summary>
    private static void Inset(Text text, float left)
    {
        text.UiTransform.Fill(left, right: TextMargin);
        text.Alignment = TextAlign.MiddleLeft;
    }
}
