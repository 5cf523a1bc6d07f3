/*
 * Assembles whole controls from scene objects and keeps nothing between calls. The compound
 * builders follow one path: make a root with its components, hang children below it, style and
 * place them with the chained steps, then point the components at the finished parts. That wiring
 * comes after the children because it refers to them. WireToggle, WireScrollRect and the scrollbar
 * helpers hold the parts of it that several builders share, and some builders reuse others: the
 * tab group contains a button, the scroll view two scrollbars. A sprite missing from the resources
 * is passed on as null.
 */
using Engine;
using Engine.Ui;

namespace CustomUi;

/// <summary>Builds ready controls in code. Each comes without a parent: the caller places it.</summary>
public static partial class CustomDefaultControls
{
    /// <summary>
    /// The last Size(0, 0) replaces the 160 x 30 that the root starts with: with anchors on the
    /// parent's corners nothing is added, so the panel fills the parent it is given.
    /// </summary>
    public static SceneObject CreatePanel(Resources resources) =>
        CreateUIElementRoot("Panel", s_ThickElementSize, typeof(CustomImage))
            .Sliced(resources.background, s_PanelColor).Anchors(0, 0, 1, 1).Position(0, 0).Size(0, 0);

    public static SceneObject CreateButton(Resources resources)
    {
        SceneObject root = CreateUIElementRoot("Button (Legacy)", s_ThickElementSize, typeof(CustomImage), typeof(CustomButton))
            .Sliced(resources.standard);
        // Anchored to the corners with no extra size, the label is as large as the button and
        // follows it when resized. CreateHorizontalTabGroup depends on this when it makes its
        // button 120 x 60.
        CreateUIObject("Text (Legacy)", root, typeof(CustomText))
            .Label("Button", TextAlign.MiddleCenter).Anchors(0, 0, 1, 1).Size(0, 0);
        return root;
    }

    public static SceneObject CreateText(Resources resources) =>
        CreateUIElementRoot("Text (Legacy)", s_ThickElementSize, typeof(CustomText)).Label("New Text");

    /// <summary>
    /// Assigns no sprite or colour: the image keeps what the component starts with until the caller
    /// sets them.
    /// </summary>
    public static SceneObject CreateImage(Resources resources) =>
        CreateUIElementRoot("Image", s_ImageElementSize, typeof(CustomImage));

    public static SceneObject CreateRawImage(Resources resources) =>
        CreateUIElementRoot("RawImage", s_ImageElementSize, typeof(CustomRawImage));

    public static SceneObject CreateSlider(Resources resources)
    {
        SceneObject root = CreateUIElementRoot("Slider", s_ThinElementSize, typeof(CustomSlider));
        // A quarter of the height is left free above and below, so the track is 10 units high in a
        // root of 20.
        CreateUIObject("Background", root, typeof(CustomImage))
            .Sliced(resources.background).Anchors(0, 0.25f, 1, 0.75f).Size(0, 0);
        // 160 - 20 makes the area 140 units wide, and it is moved 5 to the left; the fill then
        // adds 10 of its own width.
        SceneObject fillArea = CreateUIObject("Fill Area", root, typeof(UiTransform))
            .Anchors(0, 0.25f, 1, 0.75f).Position(-5, 0).Size(-20, 0);
        SceneObject fill = CreateUIObject("Fill", fillArea, typeof(CustomImage))
            .Sliced(resources.standard).Size(10, 0);
        // The area is 140 wide and the handle 20. Centred on either end of the area, the handle
        // reaches 10 units further, just to the edge of the 160-wide root.
        SceneObject handleArea = CreateUIObject("Handle Slide Area", root, typeof(UiTransform))
            .Size(-20, 0).Anchors(0, 0, 1, 1);
        SceneObject handle = CreateUIObject("Handle", handleArea, typeof(CustomImage))
            .Picture(resources.knob).Size(20, 0);

        CustomSlider slider = root.Get<CustomSlider>();
        slider.FillRect = fill.Rect();
        slider.HandleRect = handle.Rect();
        slider.TargetGraphic = handle.Get<CustomImage>();
        slider.Direction = SlideDirection.LeftToRight;
        return root;
    }

    public static SceneObject CreateScrollbar(Resources resources)
    {
        SceneObject root = CreateUIElementRoot("Scrollbar", s_ThinElementSize, typeof(CustomImage), typeof(CustomScrollbar))
            .Sliced(resources.background);
        // Taking 20 off both sides of a 160 x 20 bar leaves an area of 140 x 0. The handle's own
        // 20 x 20 gives it back the full height, so the two sizes must change together.
        SceneObject area = CreateUIObject("Sliding Area", root, typeof(UiTransform))
            .Size(-20, -20).Anchors(0, 0, 1, 1);
        SceneObject handle = CreateUIObject("Handle", area, typeof(CustomImage))
            .Sliced(resources.standard).Size(20, 20);

        CustomScrollbar scrollbar = root.Get<CustomScrollbar>();
        scrollbar.HandleRect = handle.Rect();
        scrollbar.TargetGraphic = handle.Get<CustomImage>();
        return root;
    }

    public static SceneObject CreateToggle(Resources resources)
    {
        SceneObject root = CreateUIElementRoot("Toggle", s_ThinElementSize, typeof(CustomToggle));
        // Both anchors lie on the root's top left corner, so the box stays 20 x 20 there whatever
        // size the root is given.
        SceneObject background = CreateUIObject("Background", root, typeof(CustomImage))
            .Sliced(resources.standard).Anchors(0, 1, 0, 1).Position(10, -10).Size(kThinHeight, kThinHeight);
        SceneObject checkmark = CreateUIObject("Checkmark", background, typeof(CustomImage))
            .Picture(resources.checkmark).Anchors(0.5f, 0.5f, 0.5f, 0.5f).Position(0, 0).Size(20, 20);
        // The label starts at 23, which leaves 3 units beside the 20-wide box.
        CreateUIObject("Label", root, typeof(CustomText))
            .Label("Toggle").Anchors(0, 0, 1, 1).Offsets(23, 1, -5, -2);

        WireToggle(root, background, checkmark);
        return root;
    }

    public static SceneObject CreateInputField(Resources resources)
    {
        SceneObject root = CreateUIElementRoot("InputField (Legacy)", s_ThickElementSize, typeof(CustomImage), typeof(CustomInputField))
            .Sliced(resources.inputField);
        // The placeholder and the typed text have the same offsets, so the text appears exactly
        // where the hint stood. Change them together.
        CustomText placeholder = CreateUIObject("Placeholder", root, typeof(CustomText))
            .Label("Enter text...").Anchors(0, 0, 1, 1).Offsets(10, 6, -10, -7).Get<CustomText>();
        CustomText text = CreateUIObject("Text (Legacy)", root, typeof(CustomText))
            .Label("").Anchors(0, 0, 1, 1).Offsets(10, 6, -10, -7).Get<CustomText>();

        placeholder.FontStyle = FontStyle.Italic;
        // Taken from the text's colour at half its alpha, 1 * 0.5 = 0.5. It must follow the Label
        // calls, which set both colours.
        placeholder.Color = text.Color.WithAlpha(text.Color.A * 0.5f);
        CustomInputField field = root.Get<CustomInputField>();
        field.TextComponent = text;
        field.Placeholder = placeholder;
        return root;
    }

    public static SceneObject CreateDropdown(Resources resources)
    {
        SceneObject root = CreateUIElementRoot("Dropdown (Legacy)", s_ThickElementSize, typeof(CustomImage), typeof(CustomDropdown))
            .Sliced(resources.standard);
        // The text ends 25 units before the right edge to leave room for the arrow, which is 20
        // wide and placed at -15.
        SceneObject label = CreateUIObject("Label", root, typeof(CustomText))
            .Label("", TextAlign.MiddleLeft).Anchors(0, 0, 1, 1).Offsets(10, 6, -25, -7);
        CreateUIObject("Arrow", root, typeof(CustomImage))
            .Picture(resources.dropdown).Anchors(1, 0.5f, 1, 0.5f).Size(20, 20).Position(-15, 0);
        // Anchored to the root's bottom edge with its pivot at its own top, the list hangs below
        // the dropdown. It is as wide as the root and 150 high, and the 2 in its position makes it
        // overlap the root slightly.
        SceneObject template = CreateUIObject("Template", root, typeof(CustomImage), typeof(CustomScrollRect))
            .Sliced(resources.standard).Anchors(0, 0, 1, 0).Pivot(0.5f, 1).Position(0, 2).Size(0, 150);
        // CustomNoneGraphic lets the viewport take the pointer between the items without painting
        // over the template's picture.
        SceneObject viewport = CreateUIObject("Viewport", template, typeof(CustomNoneGraphic), typeof(RectMask))
            .Anchors(0, 0, 1, 1).Size(-18, 0).Pivot(0, 1);
        // The content hangs from the top of the viewport. Its 28 units hold one item of 20 and
        // leave 8 over.
        SceneObject content = CreateUIObject("Content", viewport, typeof(UiTransform))
            .Anchors(0, 1, 1, 1).Pivot(0.5f, 1).Position(0, 0).Size(0, 28);
        SceneObject item = CreateUIObject("Item", content, typeof(CustomToggle))
            .Anchors(0, 0.5f, 1, 0.5f).Size(0, 20);
        SceneObject itemBackground = CreateUIObject("Item Background", item, typeof(CustomImage))
            .Picture(null, s_ItemColor).Anchors(0, 0, 1, 1).Size(0, 0);
        SceneObject itemCheckmark = CreateUIObject("Item Checkmark", item, typeof(CustomImage))
            .Picture(resources.checkmark).Anchors(0, 0.5f, 0, 0.5f).Size(20, 20).Position(10, 0);
        SceneObject itemLabel = CreateUIObject("Item Label", item, typeof(CustomText))
            .Label("Option A", TextAlign.MiddleLeft).Anchors(0, 0, 1, 1).Offsets(20, 1, -10, -2);

        // The scroll rect has to be wired first, since AddVerticalScrollbar hangs the bar below
        // the object it belongs to.
        CustomScrollRect scrollRect = WireScrollRect(template, viewport, content);
        AddVerticalScrollbar("Scrollbar", scrollRect, resources);
        scrollRect.Horizontal = false;
        scrollRect.Movement = ScrollMovement.Clamped;
        WireToggle(item, itemBackground, itemCheckmark);

        CustomDropdown dropdown = root.Get<CustomDropdown>();
        dropdown.TargetGraphic = root.Get<CustomImage>();
        dropdown.Template = template.Rect();
        dropdown.CaptionText = label.Get<CustomText>();
        dropdown.ItemText = itemLabel.Get<CustomText>();
        dropdown.Options.AddRange(["Option A", "Option B", "Option C"]);
        // Comes after the caption text and the options are set: the label was created empty and
        // has nothing to show before that.
        dropdown.RefreshShownValue();
        // Hidden at the end, so the finished control shows only its caption and arrow.
        template.SetActive(false);
        return root;
    }

    public static SceneObject CreateScrollView(Resources resources)
    {
        SceneObject root = CreateUIElementRoot("Scroll View", new(200, 200), typeof(CustomImage), typeof(CustomScrollRect))
            .Sliced(resources.background, s_PanelColor);
        SceneObject viewport = CreateUIObject("Viewport", root, typeof(CustomNoneGraphic), typeof(RectMask))
            .Anchors(0, 0, 1, 1).Size(0, 0).Pivot(0, 1);
        // At 300 units the content is 100 higher than the 200 of the view, so it can scroll
        // vertically from the start. Its width equals the viewport's, so sideways there is nothing
        // to scroll until the caller widens it.
        SceneObject content = CreateUIObject("Content", viewport, typeof(UiTransform))
            .Anchors(0, 1, 1, 1).Size(0, 300).Pivot(0, 1);

        CustomScrollRect scrollRect = WireScrollRect(root, viewport, content);
        AddHorizontalScrollbar("Scrollbar Horizontal", scrollRect, resources);
        AddVerticalScrollbar("Scrollbar Vertical", scrollRect, resources);
        return root;
    }

    public static SceneObject CreateHorizontalTabGroup(Resources resources)
    {
        SceneObject root = CreateUIElementRoot("HorizontalTabGroup", new(600, 80), typeof(UiTransform), typeof(HorizontalTabGroup));
        SceneObject scrollView = CreateUIObject("ScrollView", root, typeof(CustomImage), typeof(CustomScrollRect))
            .Sliced(resources.background, s_PanelColor).Anchors(0, 0, 1, 1).Size(0, 0).Pivot(0.5f, 0.5f);
        SceneObject viewport = CreateUIObject("Viewport", scrollView, typeof(CustomNoneGraphic), typeof(RectMask))
            .Anchors(0, 0, 1, 1).Size(0, 0).Pivot(0.5f, 0.5f);
        SceneObject content = CreateUIObject("Content", viewport, typeof(HorizontalLayoutGroup), typeof(ContentSizeFitter))
            .Anchors(0, 0, 0, 1).Size(120, 0).Pivot(0, 0.5f);
        // CreateButton returns a complete root without a parent, so it can be renamed and hung
        // below the content like any other child.
        SceneObject tab = CreateButton(resources);
        tab.Name = "TabButton";
        tab.Transform.SetParent(content.Transform, keepWorldPlacement: true);
        // 120 equals the width the content starts with, and 60 fits in the group's height of 80.
        tab.Rect().Size = new(120, 60);

        CustomScrollRect scrollRect = WireScrollRect(scrollView, viewport, content);
        scrollRect.Vertical = false;
        scrollRect.Movement = ScrollMovement.Clamped;
        scrollRect.HorizontalScrollbarSpacing = scrollRect.VerticalScrollbarSpacing = kScrollbarSpacing;

        HorizontalLayoutGroup layout = content.Get<HorizontalLayoutGroup>();
        layout.ChildAlignment = TextAlign.UpperLeft;
        // Without expansion the tabs keep their own size instead of sharing out spare room.
        layout.ExpandsWidth = layout.ExpandsHeight = false;
        ContentSizeFitter fitter = content.Get<ContentSizeFitter>();
        // Only the width follows the tabs. The height must stay unconstrained, as the content's
        // anchors already stretch it to the viewport.
        fitter.HorizontalFit = SizeFit.PreferredSize;
        fitter.VerticalFit = SizeFit.Unconstrained;

        // The group gets references to the parts made above, so this has to come after they are
        // all built.
        HorizontalTabGroup group = root.Get<HorizontalTabGroup>();
        group.content = content.Rect();
        group.scrollRect = scrollRect;
        group.tabButton = tab.Rect();
        group.horizontalLayoutGroup = layout;
        group.contentSizeFitter = fitter;
        return root;
    }

    /// <summary>
    /// The owner needs a CustomToggle and the other two a CustomImage, or Get returns null and the
    /// wiring fails. The toggle starts switched on, both in CreateToggle and in the dropdown's
    /// item.
    /// </summary>
    private static void WireToggle(SceneObject owner, SceneObject background, SceneObject checkmark)
    {
        CustomToggle toggle = owner.Get<CustomToggle>();
        toggle.IsOn = true;
        toggle.Graphic = checkmark.Get<CustomImage>();
        toggle.TargetGraphic = background.Get<CustomImage>();
    }

    /// <summary>
    /// Returns the scroll rect so that the caller can go on to set its directions, movement and
    /// scrollbars.
    /// </summary>
    private static CustomScrollRect WireScrollRect(SceneObject owner, SceneObject viewport, SceneObject content)
    {
        CustomScrollRect scrollRect = owner.Get<CustomScrollRect>();
        scrollRect.Content = content.Rect();
        scrollRect.Viewport = viewport.Rect();
        return scrollRect;
    }

    private static void AddHorizontalScrollbar(string name, CustomScrollRect scrollRect, Resources resources)
    {
        SceneObject bar = AddScrollbar(name, scrollRect, resources);
        // No extra width makes the bar as wide as the scroll view along its bottom edge, while its
        // height stays the 20 units that CreateScrollbar gave it.
        bar.Anchors(0, 0, 1, 0).Pivot(0, 0).Size(0, bar.Rect().SizeDelta.Y);
        scrollRect.HorizontalScrollbar = bar.Get<CustomScrollbar>();
        scrollRect.HorizontalScrollbarVisibility = ScrollbarVisibility.AutoHideAndExpandViewport;
        scrollRect.HorizontalScrollbarSpacing = kScrollbarSpacing;
    }

    private static void AddVerticalScrollbar(string name, CustomScrollRect scrollRect, Resources resources)
    {
        SceneObject bar = AddScrollbar(name, scrollRect, resources);
        // Must come before the bar is sized. Turning it with its rectangle makes X the thickness
        // read below; read before the turn, X would be the bar's length of 160.
        bar.Get<CustomScrollbar>().SetDirection(SlideDirection.BottomToTop, includeRectLayouts: true);
        bar.Anchors(1, 0, 1, 1).Pivot(1, 1).Size(bar.Rect().SizeDelta.X, 0);
        scrollRect.VerticalScrollbar = bar.Get<CustomScrollbar>();
        scrollRect.VerticalScrollbarVisibility = ScrollbarVisibility.AutoHideAndExpandViewport;
        scrollRect.VerticalScrollbarSpacing = kScrollbarSpacing;
    }

    private static SceneObject AddScrollbar(string name, CustomScrollRect scrollRect, Resources resources)
    {
        SceneObject bar = CreateScrollbar(resources);
        bar.Name = name;
        // Also passes the scroll view's layer on to the bar's sliding area and handle. The callers
        // set anchors, pivot and size afterwards, against this new parent.
        SetParentAndAlign(bar, scrollRect.Owner);
        return bar;
    }
}
