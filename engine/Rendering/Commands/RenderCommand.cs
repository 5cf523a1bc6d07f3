using System.Numerics;
using Engine.Graphics;

namespace Engine.Rendering;

public enum RenderCommandKind
{
    SetTarget,
    SetViewport,
    Clear,
    SetVector,
    SetMatrix,
    SetTexture,
    DrawRenderers,
    DrawMesh,
    CopyTexture,
    DrawGizmos,
    BeginSample,
    EndSample,
}

/// <summary>
/// One small operation of a recorded list. Which members it has is told by the command buffer's method that records it;
/// the rest are empty.
/// </summary>
public readonly record struct RenderCommand(RenderCommandKind Kind)
{
    /// <summary>A shader property, clear flags, a pass or a gizmo subset.</summary>
    public int Number { get; init; }

    /// <summary>The property's or the sample's name.</summary>
    public string Name => Kind switch
    {
        RenderCommandKind.SetVector or RenderCommandKind.SetMatrix or RenderCommandKind.SetTexture => ShaderProperty.NameOf(Number),
        RenderCommandKind.BeginSample or RenderCommandKind.EndSample => ((ProfilingSampler)Subject!).Name,
        _ => "",
    };

    /// <summary>What is drawn, set, copied or drawn into.</summary>
    public object? Subject { get; init; }

    /// <summary>The depth target, the material, or the destination of a copy.</summary>
    public object? Object { get; init; }

    /// <summary>No effect: a target always keeps its picture.</summary>
    public LoadAction Load { get; init; }

    /// <summary>No effect: a target always keeps its picture.</summary>
    public StoreAction Store { get; init; }

    /// <summary>A vector, a colour or a rectangle.</summary>
    public Vector4 Vector { get; init; }

    public Matrix4x4 Matrix { get; init; }
}
