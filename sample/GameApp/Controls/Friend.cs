using Engine;
using Engine.Graphics;

namespace GameApp;

/// <summary>Who is on a card of the carousel.</summary>
[Storable]
public sealed class Friend
{
    [Stored("name")]
    public string Name = "";

    [Stored("note")]
    public string Note = "";

    /// <summary>What it answers when it is greeted.</summary>
    [Stored("answer")]
    public string Answer = "";

    [Stored("picture")]
    public Sprite? Picture;

    [Stored("color")]
    public Color Color;
}
