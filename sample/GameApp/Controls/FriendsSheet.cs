/*
 * Fills a carousel with one card per friend and repeats the selected friend in a name, a note, a
 * row of dots and a callback. The fields must be bound before Build runs. Build wires the buttons
 * and the selection handler, then gives the list Fill, which dresses the card for an index.
 */
using CustomUi;
using Engine.Ui;
using Theme;
using VariableBinding;

namespace GameApp;

/// <summary>The carousel of friends, and a few words on the one in the middle.</summary>
internal sealed class FriendsSheet(Friend[] friends) : IBindableClass
{
    private const float TintStrength = 0.25f;

    [BindableField]
    private CenteredSnapScrollList m_Carousel = null!;

    [BindableField]
    private CustomButton m_Previous = null!;

    [BindableField]
    private CustomButton m_Next = null!;

    [BindableField]
    private Text m_FriendName = null!;

    [BindableField]
    private Text m_FriendNote = null!;

    /// <summary>The first dot; the others are its copies.</summary>
    [BindableField]
    private Image m_Dot = null!;

    public void Build(Action<Friend> chosen)
    {
        // One dot per friend, so that dot i stands for friend i: with 4 friends, Skip(1) makes
        // three copies beside the first.
        Image[] dots = [m_Dot, .. friends.Skip(1).Select(_ => m_Dot.Owner.Clone(m_Dot.Transform.Parent).GetComponent<Image>()!)];
        m_Previous.OnClick.AddListener(m_Carousel.SelectPrev);
        m_Next.OnClick.AddListener(m_Carousel.SelectNext);
        m_Carousel.OnSelectionChanged = index =>
        {
            m_FriendName.Text = friends[index].Name;
            m_FriendNote.Text = friends[index].Note;
            for (int i = 0; i < dots.Length; i++)
            {
                dots[i].Color = i == index ? Palette.Accent : Palette.Line;
            }

            chosen(friends[index]);
        };
        // Comes after the handler is assigned, so that a selection made while the data is set can
        // reach it.
        m_Carousel.SetData(friends.Length, Fill, initialIndex: 1);
    }

    private void Fill(int index, UiTransform card)
    {
        card.Owner.GetComponentFromBinder<Image>("Tint")!.Color = friends[index].Color.WithAlpha(TintStrength);
        card.Owner.GetComponentFromBinder<Image>("Picture")!.Sprite = friends[index].Picture;
        card.Owner.GetComponentFromBinder<Text>("Name")!.Text = friends[index].Name;
        Button.ClickEvent click = card.GetComponent<Button>()!.OnClick;
        // A card may be filled again for another index; its old listener would then still scroll
        // to the former one.
        click.RemoveAllListeners();
        click.AddListener(() => m_Carousel.ScrollToIndex(index));
    }
}
