namespace Engine.Skeletons;

/// <summary>A slot of one skeleton, as it is posed now.</summary>
public sealed class Slot
{
    internal Slot(SlotSetup setup, SkeletonPose skeleton)
    {
        Setup = setup;
        Skeleton = skeleton;
        Bone = skeleton.Bones[setup.Bone.Index];
    }

    public SlotSetup Setup { get; }

    public SkeletonPose Skeleton { get; }

    public Bone Bone { get; }

    public Color Color { get; internal set; }

    public Color DarkColor => Setup.DarkColor;

    public bool IsAdditive => Setup.IsAdditive;

    public Attachment? Attachment { get; internal set; }

    /// <summary>What is seen of it: nothing while it is empty, clips, or its bone is inactive.</summary>
    public TexturedAttachment? Drawn => Bone.IsActive ? Attachment as TexturedAttachment : null;
}
