namespace Engine.Skeletons;

/// <summary>A place on a bone that shows at most one of its attachments, as it is when nothing animates it.</summary>
public sealed class SlotSetup
{
    public required string Name { get; init; }

    /// <summary>Its position in the skeleton's list of slots.</summary>
    public required int Index { get; init; }

    public required BoneSetup Bone { get; init; }

    public required Color Color { get; init; }

    /// <summary>What the picture's black becomes.</summary>
    public required Color DarkColor { get; init; }

    public required bool IsAdditive { get; init; }

    /// <summary>All that it can show.</summary>
    public required IReadOnlyList<Attachment> Attachments { get; init; }

    public required Attachment? Attachment { get; init; }
}
