using Engine;

/// <summary>Marks the root of a layout for the game's logic.</summary>
public class UILayout : Component;
