/*
 * Keeps a count of meals and draws the chick, the progress bar and the meal label from it. The
 * count changes only in Feed: a click or a long press adds one, and a restart takes the whole
 * count off. The night toggle and the name field work apart from it.
 */
using CustomUi;
using Engine;
using Engine.Ui;
using Theme;
using VariableBinding;

namespace GameApp;

/// <summary>A page to try the widgets on: a chick that grows as it is fed.</summary>
internal sealed class WidgetsPage : Component
{
    /// <summary>How many meals each growth stage of the chick needs, by the stage's name.</summary>
    [Stored]
    private VariableArray m_Stages = new();

    [Stored]
    private CustomImage m_Chick = null!;

    [Stored]
    private CustomButton m_Feed = null!;

    [Stored]
    private CustomButton m_Restart = null!;

    [Stored]
    private CustomToggle m_Night = null!;

    [Stored]
    private Image m_Sky = null!;

    [Stored]
    private Image m_Progress = null!;

    [Stored]
    private CustomText m_Meals = null!;

    [Stored]
    private CustomImage m_Sun = null!;

    [Stored]
    private CustomText m_Title = null!;

    [Stored]
    private CustomInputField m_Name = null!;

    private int m_Count;

    /// <summary>
    /// The last stage sets the limit, so the stages must be listed by rising number of meals.
    /// </summary>
    private int MostMeals => m_Stages.Variables[^1].GetInt();

    protected override void OnStart()
    {
        m_Feed.OnClick.AddListener(() => Feed(1));
        m_Feed.longPressTrigger.AddListener(_ => Feed(1));
        m_Restart.OnClick.AddListener(() => Feed(-m_Count));
        m_Night.OnValueChanged.AddListener(Sleep);
        m_Name.OnValueChanged.AddListener(name => m_Title.Text = (name.Length == 0 ? "小鸡" : name) + "成长日记");
        // Adds nothing, but draws the first state.
        Feed(0);
    }

    private void Feed(int meals)
    {
        m_Count = Math.Min(m_Count + meals, MostMeals);
        // Picks the last stage already reached: with stages at 0, 5 and 10, 7 meals give the one
        // at 5. Last throws if none matches, so a stage must start at 0.
        m_Chick.ChangeStatus(m_Stages.Variables.Last(stage => stage.GetInt() <= m_Count).Name);
        // Without the cast, integer division would give 0 until the limit is reached.
        m_Progress.FillAmount = (float)m_Count / MostMeals;
        m_Meals.Text = $"{m_Count} / {MostMeals}";
    }

    private void Sleep(bool isNight)
    {
        m_Chick.SetGrayState(isNight);
        m_Feed.Interactable = !isNight;
        m_Feed.GetComponent<Image>()!.Color = isNight ? Palette.Muted : Palette.Accent;
        m_Sun.ChangeStatus(isNight ? "night" : "day");
        m_Sky.Color = isNight ? Palette.Ink : Palette.Mist;
        m_Title.Color = isNight ? Palette.Card : Palette.Ink;
    }
}
