using System.Numerics;

namespace Engine.Skeletons;

/// <summary>One picture on a page, in pixels from the top left corner, as a painting program counts them.</summary>
internal sealed record AtlasRegion(AtlasPage Page, Vector2 PageSize, Rect Area)
{
    public Vector2 Size => new(Area.Width, Area.Height);

    /// <param name="points">As parts of the picture's width and height, from its top left corner.</param>
    public AttachmentPicture PictureAt(Vector2[] points) => new(Page, [.. from point in points
                                                                          let uv = (Area.Min + (point * Size)) / PageSize
                                                                          select new Vector2(uv.X, 1 - uv.Y)]);
}
