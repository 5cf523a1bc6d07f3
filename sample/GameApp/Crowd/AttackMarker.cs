using System.Numerics;
using Engine;
using Engine.Rendering;
using Skeleton.Gpu;

namespace GameApp;

/// <summary>Follows the attack bone of the skeleton nearest to the middle, and strikes a spark there when its animation hits.</summary>
internal sealed class AttackMarker : Component
{
    private const string Bone = "attack";
    private const string Hit = "hit";
    private const float SparkSeconds = 0.45f;
    private const float SparkScale = 0.6f;

    [Stored("skeletons")]
    private SkeletonGpu[] m_Skeletons = [];

    [Stored("spark")]
    private SpriteRenderer m_Spark = null!;

    // A fixed skeleton would walk out of sight at times.
    private SkeletonGpu Followed => m_Skeletons.MinBy(skeleton => Math.Abs(skeleton.Transform.Position.X))!;

    private Vector3 Tip => Followed.GetBoneWorldPos(Bone) with { Z = Transform.Position.Z };

    protected override void OnStart()
    {
        foreach (SkeletonGpu skeleton in m_Skeletons)
        {
            skeleton.animationSate?.Event += (_, happening) =>
            {
                if (happening.name == Hit && skeleton == Followed)
                {
                    m_Spark.Transform.Position = Tip;
                    Loop.Tweens.Float(0, 1, SparkSeconds, ShowSpark, target: this);
                }
            };
        }
    }

    protected override void OnLateFrame() => Transform.Position = Tip;

    private void ShowSpark(float age)
    {
        m_Spark.Owner.SetActive(age < 1);
        m_Spark.Transform.LocalScale = new Vector3(SparkScale * MathF.Cbrt(age));
        m_Spark.Color = Color.White.WithAlpha(1 - (age * age * age));
    }
}
