using System.Globalization;
using CustomUi;
using Engine;
using Engine.Rendering;
using Engine.Skeletons;
using Engine.Ui;

namespace GameApp;

/// <summary>A parade of baked skeletons to command, behind two generals who aren't baked.</summary>
internal sealed class CrowdPage : Component
{
    /// <summary>Canvas units per world unit. Both have their origin in the middle of the window.</summary>
    public const float CanvasUnits = 100;

    [Stored("camera")]
    private Camera m_Camera = null!;

    [Stored("parade")]
    private Parade m_Parade = null!;

    /// <summary>The batch renderer would ignore skeletons that are shown before it is ready.</summary>
    [Stored("shownWhenReady")]
    private SceneObject[] m_ShownWhenReady = [];

    [Stored("generals")]
    private SkeletonAnimation[] m_Generals = [];

    /// <summary>Each is named by its number of walkers.</summary>
    [Stored("counts")]
    private Toggle[] m_Counts = [];

    /// <summary>Each is named as its animation.</summary>
    [Stored("animations")]
    private Toggle[] m_Animations = [];

    [Stored("turn")]
    private CustomButton m_Turn = null!;

    [Stored("draws")]
    private Text m_Draws = null!;

    private long? m_DrawsSoFar;
    private long m_ShownDraws = -1;

    protected override void OnStart()
    {
        // A shader-skinned mesh is bound to the pose that it is first built in, so build it in the setup pose.
        Array.ForEach(m_Generals, general => general.LateUpdateMesh());
        Open().Forget();
    }

    protected override void OnFrame()
    {
        Rect view = ((UiTransform)Transform).Rect;
        m_Camera.OrthographicSize = view.Height / CanvasUnits / 2;
        m_Parade.ViewWidth = view.Width / CanvasUnits;

        long? drawsSoFar = World.Rendering.Device?.Counters.Draws;
        if (drawsSoFar - m_DrawsSoFar is { } draws && draws != m_ShownDraws)
        {
            m_ShownDraws = draws;
            m_Draws.Text = string.Format(UIUtil.Lang("crowd.draws"), draws);
        }

        m_DrawsSoFar = drawsSoFar;
    }

    /// <summary>Calls the action with the name of the toggle that is on, now and after every change.</summary>
    private static void Follow(Toggle[] choices, Action<string> obey)
    {
        obey(choices.First(choice => choice.IsOn).Name);
        foreach (Toggle choice in choices)
        {
            choice.OnValueChanged.AddListener(isOn =>
            {
                if (isOn)
                {
                    obey(choice.Name);
                }
            });
        }
    }

    private async Task Open()
    {
        try
        {
            await SkeletonBatchRenderer.Instance.Initilize();
        }
        catch (ObjectDisposedException) when (IsDestroyed)
        {
            // The page was closed during the load, which destroyed the batch renderer.
        }

        if (IsDestroyed)
        {
            return;
        }

        Array.ForEach(m_ShownWhenReady, part => part.SetActive(true));
        Follow(m_Animations, Play);
        Follow(m_Counts, count => m_Parade.Muster(int.Parse(count, CultureInfo.InvariantCulture)));
        m_Turn.OnClick.AddListener(TurnRound);
    }

    private void Play(string animation)
    {
        m_Parade.Play(animation);
        foreach (SkeletonAnimation general in m_Generals.Where(general => general.Clip?.Name != animation))
        {
            general.Play(animation);
        }
    }

    private void TurnRound()
    {
        m_Parade.TurnRound();
        foreach (Transform general in m_Generals.Select(general => general.Transform))
        {
            general.LocalScale = general.LocalScale with { X = -general.LocalScale.X };
        }
    }
}
