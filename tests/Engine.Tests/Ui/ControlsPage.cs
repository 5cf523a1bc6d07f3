/*
 * Builds one page that holds the engine's controls in working order, for tests that need many of
 * them side by side. Build hangs two canvases below a page object, fills panels with controls
 * through the local helpers and returns the page. The names matter to the tests: they look
 * controls up by them, and DisturbedPageTests reads from them what may be moved, where to, and
 * what to leave alone.
 */
using System.Numerics;
using Engine.Graphics;
using Engine.Ui;

namespace Engine.Tests.Ui;

/// <summary>Every control, in groups and masks on two canvases. What may move as a whole has a name with a capital letter.</summary>
internal static class ControlsPage
{
    public static SceneObject Build(UiStage stage)
    {
        var page = new SceneObject("page");
        // The stage's own canvas goes below the page too, so that cloning or destroying the page
        // takes everything with it.
        stage.Canvas.Transform.SetParent(page.Transform);
        Canvas front = new SceneObject("Front").AddComponent<Canvas>();
        (front.ReferenceSize, front.SortingOrder) = (new Vector2(400), 1);
        front.Transform.SetParent(page.Transform);
        // Nothing is added to this object, so the page also has a control below a parent without
        // image or layout.
        Component plain = new SceneObject("PlainPanel").Transform;
        plain.Transform.SetParent(stage.Canvas.Transform, keepWorldPlacement: false);

        // A name that ends in "Panel" marks a possible new parent for things that are moved about.
        Image column = Box("ColumnPanel", new Rect(5, 110, 70, 80));
        column.Owner.AddComponent<VerticalLayoutGroup>().Spacing = 4;
        column.Owner.AddComponent<ContentSizeFitter>().VerticalFit = SizeFit.PreferredSize;
        Image row = Box("RowPanel", new Rect(80, 170, 115, 25));
        row.Owner.AddComponent<HorizontalLayoutGroup>().ControlsWidth = true;
        Image masked = Box("MaskPanel", new Rect(80, 135, 100, 30));
        masked.Owner.AddComponent<RectMask>();

        // Controls in the column and the row start at 0,0, because the layout groups place them.
        AddButton("Button", new Rect(0, 0, 60, 20), column);
        AddButton("FrontButton", new Rect(300, 10, 90, 40), front);
        AddButton("PlainButton", new Rect(40, -50, 50, 20), plain);
        ToggleGroup group = row.Owner.AddComponent<ToggleGroup>();
        foreach (string name in (string[])["First", "Second"])
        {
            Toggle toggle = Control<Toggle>(name, new Rect(0, 0, 20, 20), row);
            // The row sets the widths of its children, so each toggle has to say how wide it wants
            // to be.
            toggle.Owner.AddComponent<LayoutHint>().Preferred = new Vector2(20);
            (toggle.Graphic, toggle.Group) = (Box($"mark of {name}", new Rect(5, 5, 10, 10), toggle), group);
        }

        Slider slider = Control<Slider>("Slider", new Rect(0, 0, 60, 14), column);
        (slider.FillRect, slider.HandleRect) = (Part("fill", slider), Part("knob", slider));
        // The knob is stretched between its anchors, which the slider moves; the 8 is the width it
        // has beyond them.
        slider.HandleRect.SizeDelta = new Vector2(8, 0);
        // The left side is evaluated first, so the new scrollbar is already the column's last
        // child when its grip is made.
        Control<Scrollbar>("Scrollbar", new Rect(0, 0, 60, 14), column).HandleRect = Part("grip", column.Transform.Children[^1]);

        // The field reaches from x = 20 to 120 in a mask 100 wide, so its right end is cut off.
        InputField field = Control<InputField>("Field", new Rect(20, 5, 100, 20), masked);
        (field.TextComponent, field.Placeholder) = (Label("typed", field, ""), Label("placeholder", field, "名字"));

        ScrollRect scroll = Box("Scroll", new Rect(5, 5, 70, 90)).Owner.AddComponent<ScrollRect>();
        scroll.Viewport = Part("viewport", scroll);
        scroll.Viewport.Owner.AddComponent<RectMask>();
        // Set at -60 with a height of 150, the content's top meets the viewport's at 90, and 60
        // units are left to scroll.
        scroll.Content = Box("contentPanel", new Rect(0, -60, 60, 150), scroll.Viewport).UiTransform;
        Scrollbar bar = Control<Scrollbar>("bar", new Rect(60, 0, 10, 90), scroll);
        (bar.Direction, bar.HandleRect) = (SlideDirection.BottomToTop, Part("handle", bar));
        (scroll.VerticalScrollbar, scroll.VerticalScrollbarVisibility) = (bar, ScrollbarVisibility.AutoHideAndExpandViewport);
        AddButton("ListButton", new Rect(5, 100, 50, 20), scroll.Content);
        stage.Add<RichText>("Rich", new Rect(0, 70, 60, 20), scroll.Content).Text = "<b>粗</b><color=#ff0000>红</color>";
        stage.Add<RawImage>("Raw", new Rect(5, 40, 20, 20), scroll.Content).Texture = Resources.Load<Sprite>("shapes/check")!.Texture;

        Dropdown dropdown = Control<Dropdown>("Dropdown", new Rect(80, 105, 55, 20));
        // DisturbedPageTests leaves "template", "items", "item" and "option" out by name, so
        // renaming them here means changing it there.
        Image template = Box("template", new Rect(0, -60, 55, 60), dropdown);
        template.Owner.SetActive(false);
        Toggle item = Control<Toggle>("item", new Rect(0, 0, 55, 20), Box("items", new Rect(0, 0, 55, 20), template));
        dropdown.Options.AddRange(["甲", "乙", "丙"]);
        (dropdown.Template, dropdown.ItemText) = (template.UiTransform, Label("option", item, ""));
        dropdown.CaptionText = Label("caption", dropdown, "");
        return page;

        Image Box(string name, Rect area, Component? parent = null)
        {
            Image image = stage.Add<Image>(name, area, parent);
            // The colour comes from the name alone, so it is the same in each run and neighbours
            // mostly differ. For "bar" it is 98 % 5 / 5 = 0.6, 97 % 7 / 7 = 0.86 and 3 % 3 / 3 =
            // 0. Names need two letters or more. Being partly transparent, an image lets a wrong
            // order below it show.
            image.Color = new Color(name[0] % 5 / 5f, name[1] % 7 / 7f, name.Length % 3 / 3f, 0.7f);
            return image;
        }

        UiTransform Part(string name, Component parent)
        {
            UiTransform part = Box(name, default, parent).UiTransform;
            // Stretched over the parent, so the empty rectangle given above doesn't matter.
            part.Fill();
            return part;
        }

        Text Label(string name, Component parent, string text)
        {
            Text label = stage.Add<Text>(name, default, parent);
            label.UiTransform.Fill();
            label.Text = text;
            return label;
        }

        T Control<T>(string name, Rect area, Component? parent = null) where T : Selectable
        {
            Image image = Box(name, area, parent);
            (image.Sprite, image.Type) = (Resources.Load<Sprite>("shapes/round-small"), ImageType.Sliced);
            T control = image.Owner.AddComponent<T>();
            (control.Colors.Hovered, control.Colors.Selected) = (new Color(1, 0.5f, 1), new Color(0.5f, 1, 1));
            return control;
        }

        void AddButton(string name, Rect area, Component parent) => Label($"label of {name}", Control<Button>(name, area, parent), "按钮");
    }
}
