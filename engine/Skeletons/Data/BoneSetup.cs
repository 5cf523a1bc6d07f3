using System.Numerics;

namespace Engine.Skeletons;

/// <summary>A bone as it stands when nothing animates it.</summary>
public sealed class BoneSetup
{
    public required string Name { get; init; }

    /// <summary>Its position in the skeleton's list of bones.</summary>
    public required int Index { get; init; }

    public required BoneSetup? Parent { get; init; }

    /// <summary>Its place in its parent.</summary>
    public required Placement Local { get; init; }

    /// <summary>From the bone's space to the skeleton's.</summary>
    public required Matrix3x2 World { get; init; }

    public required float Length { get; init; }

    public required bool IsActive { get; init; }
}
