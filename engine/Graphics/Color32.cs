namespace Engine.Graphics;

/// <summary>A colour as vertices carry it: four bytes.</summary>
public readonly record struct Color32(byte R, byte G, byte B, byte A = 255);
