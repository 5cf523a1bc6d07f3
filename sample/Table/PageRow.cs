using Engine;
using Engine.Graphics;

namespace Table;

/// <summary>A page of the menu.</summary>
[Storable]
public sealed class PageRow
{
    [Stored("title")]
    public string Title = "";

    /// <summary>What one finds there.</summary>
    [Stored("note")]
    public string Note = "";

    [Stored("picture")]
    public Sprite? Picture;

    [Stored("scene")]
    public string Scene = "";
}
