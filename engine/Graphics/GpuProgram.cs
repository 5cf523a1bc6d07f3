namespace Engine.Graphics;

/// <summary>A compiled pass.</summary>
internal sealed class GpuProgram;
