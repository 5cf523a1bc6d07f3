namespace Engine.Graphics;

internal enum BlendMode
{
    Off,
    Alpha,
    Premultiplied,
    Additive,
}

/// <summary>One way to draw a shader's surfaces; the pipeline chooses passes by their tags.</summary>
internal sealed class ShaderPass
{
    private int? m_TagId;

    public required string Tag { get; init; }

    public int TagId => m_TagId ??= ShaderProperty.ToId(Tag);

    public BlendMode Blend { get; init; }

    /// <summary>Hidden by nearer surfaces.</summary>
    public bool TestsDepth { get; init; } = true;

    /// <summary>Hides farther surfaces that are drawn later.</summary>
    public bool WritesDepth { get; init; } = true;

    public bool WritesColor { get; init; } = true;

    /// <summary>One compiled program for each set of keywords in use.</summary>
    public Dictionary<uint, (GraphicsDevice Device, GpuProgram? Program)> Programs { get; } = [];
}
