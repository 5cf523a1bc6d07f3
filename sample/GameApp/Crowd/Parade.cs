using System.Numerics;
using Engine;
using Skeleton.Gpu;

namespace GameApp;

/// <summary>Troops that march across the meadow, and their captains on the road. Walkers wrap around from one side to the other.</summary>
internal sealed class Parade : Component
{
    private const string Walk = "walk";

    /// <summary>How fast the ground passes under the feet of that animation, at a scale of 1.</summary>
    private const float WalkSpeed = 0.85f;

    /// <summary>How much longer than the view a row is, so that walkers wrap around out of sight.</summary>
    private const float Wings = 1.4f;

    /// <summary>One of each kind.</summary>
    [Stored("captains")]
    private SkeletonGpu[] m_Captains = [];

    private readonly List<Walker> m_Walkers = [];
    private SceneObject? m_Troops;
    private string m_Animation = Walk;
    private bool m_IsTurned;
    private float m_Pace;
    private double m_Travelled;

    public float ViewWidth { get; set; }

    /// <summary>Replaces the troops.</summary>
    /// <param name="count">With the captains.</param>
    public void Muster(int count)
    {
        if (count == m_Walkers.Count)
        {
            return;
        }

        m_Troops?.DestroyNow();
        m_Walkers.RemoveAll(walker => walker.Skeleton.IsDestroyed);
        m_Troops = new SceneObject("Troops");
        m_Troops.Transform.SetParent(Transform);

        // A few of a kind walk together; evenly mixed, their colours would blur into grey from afar.
        int together = (int)Math.Ceiling(Math.Sqrt(count) / 10);
        foreach ((int i, Post post) in Formation.Of(count - m_Captains.Length).Index())
        {
            Enlist(Recruit(m_Captains[i / together % m_Captains.Length], m_Troops), post);
        }
    }

    /// <summary>Cross-fades every walker to another animation.</summary>
    public void Play(string animation)
    {
        if (animation != m_Animation)
        {
            m_Animation = animation;
            m_Walkers.ForEach(Animate);
        }
    }

    public void TurnRound()
    {
        m_IsTurned = !m_IsTurned;
        m_Walkers.ForEach(Face);
    }

    protected override void OnCreate()
    {
        foreach ((int i, SkeletonGpu captain) in m_Captains.Index())
        {
            (float ground, float scale) = (captain.Transform.LocalPosition.Y, captain.Transform.LocalScale.X);
            Enlist(captain, new Post((float)i / m_Captains.Length, ground, scale, GoesLeft: false, i * 0.3f));
        }
    }

    protected override void OnFrame()
    {
        // They set off and halt as the walk fades in and out.
        float change = Time.Delta / m_Captains[0].dataAsset!.mixDuration;
        m_Pace = Math.Clamp(m_Pace + (m_Animation == Walk ? change : -change), 0, 1);
        m_Travelled += (m_IsTurned ? -m_Pace : m_Pace) * WalkSpeed * Time.Delta;
        foreach (Walker walker in m_Walkers)
        {
            Place(walker);
        }
    }

    private static SkeletonGpu Recruit(SkeletonGpu captain, SceneObject troops)
    {
        var owner = new SceneObject(captain.Name);
        owner.Transform.SetParent(troops.Transform);
        SkeletonGpu recruit = owner.AddComponent<SkeletonGpu>();
        recruit.dataAsset = captain.dataAsset;
        recruit.renderingMode = SkeletonGpu.RenderingMode.BatchInstancing;
        recruit.forceRenderDepth = true;
        recruit.loop = true;
        return recruit;
    }

    private void Enlist(SkeletonGpu skeleton, Post post)
    {
        var walker = new Walker(skeleton, post);
        m_Walkers.Add(walker);
        skeleton.Transform.LocalScale = new Vector3(post.Scale, post.Scale, 1);
        Animate(walker);
        Face(walker);
        Place(walker);
    }

    private void Animate(Walker walker)
    {
        walker.Skeleton.animationName = m_Animation;
        walker.Skeleton.animationSate?.currentEntry?.trackTime = walker.Post.Phase;
    }

    private void Face(Walker walker) => walker.Skeleton.flipX = walker.Post.GoesLeft != m_IsTurned;

    private void Place(Walker walker)
    {
        (SkeletonGpu skeleton, Post post) = walker;
        double row = ViewWidth + Wings;
        double x = (post.Along * row) + ((post.GoesLeft ? -m_Travelled : m_Travelled) * post.Scale);
        skeleton.Transform.LocalPosition = new Vector3((float)(x - (Math.Round(x / row) * row)), post.Ground, post.Ground);
    }

    private readonly record struct Walker(SkeletonGpu Skeleton, Post Post);
}
