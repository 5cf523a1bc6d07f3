using System.Numerics;

namespace Engine.Skeletons;

/// <summary>Where an attachment's vertices lie on a page.</summary>
public sealed class AttachmentPicture(AtlasPage page, Vector2[] uvs)
{
    public AtlasPage Page { get; } = page;

    /// <summary>One for each vertex, counted from the texture's bottom left corner.</summary>
    public ReadOnlySpan<Vector2> Uvs => uvs;
}
