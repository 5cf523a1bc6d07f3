/*
 * Builds a name card with the controls that alter it, and shows a friend on it. Build must come
 * before Show, as it creates the portrait and the name that Show fills. The controls act through
 * listeners that change the paper, photo, portrait, names and messages directly. The current
 * friend is kept in a field, where the nickname and greeting listeners look it up when they run.
 */
using System.Numerics;
using Engine;
using Engine.Graphics;
using Engine.Ui;
using Theme;
using VariableBinding;

namespace GameApp;

/// <summary>A friend's name card, and the controls that change it.</summary>
internal sealed class CardSheet : IBindableClass
{
    private const float SeenOfScenery = 0.4f;
    private const int LongestName = 7;

    /// <summary>
    /// Indexed by tab, so there must be a color for each title in "controls.colors".
    /// </summary>
    private static readonly Color[] s_Papers =
        [Palette.Mist, Color.Lerp(Palette.Card, Palette.Gold, 0.35f), Color.Lerp(Palette.Card, Palette.Leaf, 0.3f)];

    /// <summary>Has an empty child for each control, by name.</summary>
    [BindableField]
    private UiTransform m_Slots = null!;

    [BindableField]
    private Sprite m_Scenery = null!;

    /// <summary>
    /// Serves until Show is called, so that ShowName has a friend to read from.
    /// </summary>
    private Friend m_Friend = new();
    private Image m_Portrait = null!;
    private Text m_Name = null!;
    private InputField m_Nickname = null!;

    public Toggle SecretToggle { get; private set; } = null!;

    public void Build(ControlKit kit)
    {
        Image paper = kit.Panel(Slot("Paper"));
        kit.Tabs(Slot("Colors"), "controls.colors", index => paper.Color = s_Papers[index]);
        BuildPhoto(kit);
        BuildNames(kit);
        BuildGreetings(kit);
        SecretToggle = kit.Toggle(Slot("Secret"), "controls.secret");
    }

    public void Show(Friend friend)
    {
        m_Friend = friend;
        m_Portrait.Sprite = friend.Picture;
        ShowName();
    }

    private void BuildPhoto(ControlKit kit)
    {
        RawImage photo = kit.RawImage(Slot("Photo"));
        photo.Texture = m_Scenery.Texture;
        Vector2 frame = photo.UiTransform.Size;
        // Keeps the scenery undistorted by giving the part shown the frame's shape. A scenery of
        // 1000 by 500 in a square frame gives 0.4 * 2 * 1 = 0.8, which is 400 by 400 texels.
        float height = SeenOfScenery * m_Scenery.Rect.Width / m_Scenery.Rect.Height * frame.Y / frame.X;
        Scrollbar pan = kit.Scrollbar(Slot("Pan"));
        // At the bar's end the part starts at 0.6, so it reaches the right edge and no further.
        pan.OnValueChanged.AddListener(value => photo.Part = new Rect(value * (1 - SeenOfScenery), 0.1f, SeenOfScenery, height));
        // Notifies, so that the listener just added sets the photo's first part.
        pan.Set(0.1f, SeenOfScenery, notify: true);

        m_Portrait = kit.Image(Slot("Portrait"));
        // Scaling keeps the pivot in place, so the portrait grows upwards from its lower edge.
        m_Portrait.UiTransform.Pivot = new Vector2(0.5f, 0);
        Slider size = kit.Slider(Slot("Size"));
        size.OnValueChanged.AddListener(value => m_Portrait.Transform.LocalScale = new Vector3(float.Lerp(0.4f, 1, value)));
        size.Value = 0.6f;
    }

    private void BuildNames(ControlKit kit)
    {
        m_Name = kit.Text(Slot("Name"), TypeScale.Title, TextAlign.MiddleCenter);
        m_Name.FontStyle = FontStyle.Bold;
        m_Nickname = kit.InputField(Slot("Nickname"), "controls.nickname");
        m_Nickname.CharacterLimit = LongestName;
        m_Nickname.OnValueChanged.AddListener(_ => ShowName());

        Text title = kit.Text(Slot("Title"), TypeScale.Body, TextAlign.MiddleCenter);
        Dropdown titles = kit.Dropdown(Slot("Titles"), "controls.titles");
        titles.OnValueChanged.AddListener(index => title.Text = titles.Options[index]);
        // The listener waits for a change, so the first title is set here.
        title.Text = titles.Options[0];
    }

    private void BuildGreetings(ControlKit kit)
    {
        ScrollRect view = kit.ScrollView(Slot("Messages"), out Text messages);
        messages.Text = UIUtil.Lang("controls.messages");
        kit.Button(Slot("Greet"), "controls.greet").OnClick.AddListener(() =>
        {
            messages.Text += $"\n{m_Name.Text}：{m_Friend.Answer}";
            view.NormalizedPosition = Vector2.Zero;
        });
    }

    /// <summary>
    /// A nickname takes the place of the friend's name, and stays when Show brings another friend.
    /// </summary>
    private void ShowName() => m_Name.Text = m_Nickname.Text.Length > 0 ? m_Nickname.Text : m_Friend.Name;

    private UiTransform Slot(string name) => (UiTransform)m_Slots.Find(name)!;
}
