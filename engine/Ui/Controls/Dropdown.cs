using System.Numerics;
using Engine.Input;

namespace Engine.Ui;

/// <summary>Chooses one of several texts from a list that opens over everything else.</summary>
public class Dropdown : Selectable, IClickTarget, ISubmitTarget, IKeyTarget
{
    [Stored("template")]
    private UiTransform? m_Template;

    [Stored("captionText")]
    private Text? m_CaptionText;

    [Stored("itemText")]
    private Text? m_ItemText;

    [Stored("options")]
    private List<string> m_Options = [];

    [Stored("value")]
    private int m_Value;

    [Stored("onValueChanged")]
    private ChangeEvent m_OnValueChanged = new();

    private readonly List<Toggle> m_Items = [];
    private SceneObject? m_List;
    private SceneObject? m_Blocker;
    private int m_Marked;

    /// <summary>The hidden template of the list, with one item that is cloned for each option.</summary>
    public UiTransform? Template { get => m_Template; set => m_Template = value; }

    /// <summary>Shows the chosen text while the list is closed.</summary>
    public Text? CaptionText
    {
        get => m_CaptionText;
        set
        {
            m_CaptionText = value;
            RefreshShownValue();
        }
    }

    /// <summary>The label within the template's item.</summary>
    public Text? ItemText { get => m_ItemText; set => m_ItemText = value; }

    /// <summary>Call <see cref="RefreshShownValue"/> after changing this list.</summary>
    public List<string> Options => m_Options;

    public int Value { get => m_Value; set => SetValue(value, notify: true); }

    public bool IsOpen => m_List.IsAlive();

    public ChangeEvent OnValueChanged => m_OnValueChanged;

    public void SetValue(int value, bool notify)
    {
        value = Math.Clamp(value, 0, Math.Max(0, m_Options.Count - 1));
        if (value == m_Value)
        {
            return;
        }

        m_Value = value;
        RefreshShownValue();
        if (notify)
        {
            m_OnValueChanged.Invoke(value);
        }
    }

    public void RefreshShownValue()
    {
        if (m_CaptionText.IsAlive())
        {
            m_CaptionText.Text = m_Value < m_Options.Count ? m_Options[m_Value] : "";
        }
    }

    public virtual void OnPointerClick(PointerEvent pointer)
    {
        if (pointer.Button == PointerButton.Primary)
        {
            Show();
        }
    }

    public virtual void OnSubmit() => Show();

    /// <summary>Handles the keys of the open list, whose items may be controls that can't be selected.</summary>
    public bool OnKey(in InputEvent input)
    {
        if (!IsOpen || input.Kind != InputEventKind.KeyDown)
        {
            return false;
        }

        switch (input.Key)
        {
            case Key.Up or Key.Down:
                Mark(m_Marked + (input.Key == Key.Up ? -1 : 1));
                break;
            case Key.Home or Key.End:
                Mark(input.Key == Key.Home ? 0 : m_Items.Count - 1);
                break;
            case Key.Enter or Key.Space or Key.PadConfirm when !input.IsRepeat:
                Choose(m_Marked);
                break;
            case Key.Escape or Key.PadCancel:
                Hide();
                break;
            case Key.Tab:
                Hide();
                return false;
        }

        return true;
    }

    public void Show()
    {
        if (IsOpen || !IsActiveAndEnabled || !IsInteractable() || !m_Template.IsAlive() || !m_ItemText.IsAlive())
        {
            return;
        }

        if (Canvas.RootOf(Transform)?.Transform is not { } root)
        {
            return;
        }

        m_Blocker = MakeBlocker(root);
        m_List = m_Template.Owner.Clone(m_Template.Parent);
        m_List.Name = "Dropdown List";
        m_List.SetActive(true);
        FillList(m_List);
        PutOnTop((UiTransform)m_List.Transform, root);
        Mark(m_Value);
    }

    public void Hide()
    {
        m_List?.Destroy();
        m_Blocker?.Destroy();
        m_List = m_Blocker = null;
        m_Items.Clear();
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        RefreshShownValue();
    }

    // A press on the list, or on its scroll bar, takes the keyboard away.
    protected override void OnFrame()
    {
        if (IsOpen)
        {
            Loop.Ui.Selection.Select(Owner);
        }
    }

    protected override void OnDisable()
    {
        Hide();
        base.OnDisable();
    }

    private void Choose(int option)
    {
        Hide();
        Loop.Ui.Selection.Select(Owner);
        Value = option;
    }

    /// <summary>Moves the check mark to an item and brings that into sight; the value stays until it is chosen.</summary>
    private void Mark(int option)
    {
        m_Marked = Math.Clamp(option, 0, Math.Max(0, m_Items.Count - 1));
        for (int i = 0; i < m_Items.Count; i++)
        {
            m_Items[i].SetIsOn(i == m_Marked, notify: false);
        }

        if (m_Items.Count > 1 && m_List!.GetComponentInChildren<ScrollRect>() is { } view)
        {
            view.NormalizedPosition = new Vector2(0, 1 - (m_Marked / (m_Items.Count - 1f)));
        }
    }

    /// <summary>Fills the list with one item for each option, and makes it as high as they need.</summary>
    private void FillList(SceneObject list)
    {
        Toggle template = list.GetComponentInChildren<Toggle>(includeInactive: true)
            ?? throw new InvalidOperationException($"The drop-down list's template of {Name} has no toggle to stand for its items.");
        var content = (UiTransform)template.Transform.Parent!;
        string label = PathOfLabel();
        float height = template.UiTransform.Size.Y;
        float margin = content.Size.Y - height;

        for (int i = 0; i < m_Options.Count; i++)
        {
            Toggle item = template.Owner.Clone(content).GetComponent<Toggle>()!;
            item.Name = $"Item {i}: {m_Options[i]}";
            item.UiTransform.AnchorMin = new Vector2(0, 1);
            item.UiTransform.AnchorMax = new Vector2(1, 1);
            float down = (margin / 2) + (height * (i + 1 - item.UiTransform.Pivot.Y));
            item.UiTransform.AnchoredPosition = item.UiTransform.AnchoredPosition with { Y = -down };
            (label.Length == 0 ? item.Transform : item.Transform.Find(label)!).Owner.GetComponent<Text>()!.Text = m_Options[i];
            int option = i;
            item.OnValueChanged.AddListener(_ => Choose(option));
            m_Items.Add(item);
        }

        template.Owner.SetActive(false);
        float contentHeight = (height * m_Options.Count) + margin;
        var frame = (UiTransform)list.Transform;
        float border = frame.Size.Y - (content.Parent as UiTransform ?? frame).Size.Y;
        content.Size = content.Size with { Y = contentHeight };
        frame.Size = frame.Size with { Y = Math.Min(frame.Size.Y, contentHeight + border) };
    }

    /// <summary>The names from the template's item to its label.</summary>
    private string PathOfLabel()
    {
        Transform item = m_Template!.Owner.GetComponentInChildren<Toggle>(includeInactive: true)!.Transform;
        string path = "";
        Transform label = m_ItemText!.Transform;
        while (label != item)
        {
            path = path.Length == 0 ? label.Name : $"{label.Name}/{path}";
            label = label.Parent ?? throw new InvalidOperationException($"The item text of {Name} isn't within its template's item.");
        }

        return path;
    }

    /// <summary>Lets a press beside the open list close it.</summary>
    private SceneObject MakeBlocker(Transform root)
    {
        var blocker = new SceneObject("Blocker", typeof(Image), typeof(Button));
        blocker.Transform.SetParent(root, keepWorldPlacement: false);
        ((UiTransform)blocker.Transform).Fill();
        blocker.GetComponent<Image>()!.Color = Color.Clear;
        Button button = blocker.GetComponent<Button>()!;
        button.Transition = Transition.None;
        button.OnClick.AddListener(Hide);
        return blocker;
    }

    // Moves the list to the root canvas, out of all masks and on top; it opens upwards if there is no room below.
    private void PutOnTop(UiTransform list, Transform root)
    {
        Vector2 size = list.Size;
        list.AnchorMin = list.AnchorMax = new Vector2(0.5f);
        list.Size = size;
        list.Pivot = new Vector2(0.5f, 1);
        list.SetParent(root, keepWorldPlacement: false);
        Rect control = UiTransform.Rect;
        Vector2 below = ((UiTransform)root).FromScreen(UiTransform.ToScreen(new Vector2(control.Center.X, control.Y)));
        Vector2 above = ((UiTransform)root).FromScreen(UiTransform.ToScreen(new Vector2(control.Center.X, control.YMax)));
        bool fits = below.Y - size.Y >= ((UiTransform)root).Rect.Y;
        list.Pivot = new Vector2(0.5f, fits ? 1 : 0);
        list.LocalPosition = new Vector3(fits ? below : above, 0);
    }

    /// <summary>Gets the number of the chosen option.</summary>
    public class ChangeEvent : EngineEvent<int>;
}
