using System.Numerics;

namespace Engine.Skeletons;

/// <summary>A bone of one skeleton, as it is posed now.</summary>
public sealed class Bone
{
    internal Placement Local;

    internal Bone(BoneSetup setup)
    {
        Setup = setup;
        IsActive = setup.IsActive;
    }

    public BoneSetup Setup { get; }

    public int Index => Setup.Index;

    /// <summary>The slots of an inactive bone aren't drawn. It still moves its children and the vertices weighted to it.</summary>
    public bool IsActive { get; set; }

    /// <summary>From the bone's space to the skeleton's.</summary>
    public Matrix3x2 World { get; internal set; }
}
