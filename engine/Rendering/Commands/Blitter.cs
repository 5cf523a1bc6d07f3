using System.Numerics;
using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Draws a texture over the whole of a target's viewport.</summary>
public sealed class Blitter : IDisposable
{
    private static readonly int s_Texture = ShaderProperty.ToId("_BlitTexture");
    private static readonly int s_ScaleBias = ShaderProperty.ToId("_BlitScaleBias");

    private readonly Mesh m_Triangle = new() { Name = "blit", SubMeshCount = 1 };
    private readonly PropertyBlock m_Values = new();

    public Blitter()
    {
        // One triangle that covers the square has no seam.
        m_Triangle.SetPositions([new(-1, -1, 0), new(3, -1, 0), new(-1, 3, 0)]);
        m_Triangle.SetTriangles(0, [0, 1, 2]);
    }

    /// <param name="commands">Where it is recorded.</param>
    /// <param name="source">What is drawn.</param>
    /// <param name="scaleBias">Texture coordinates are multiplied by x and y, then z and w are added.</param>
    /// <param name="material">Its shader reads "_BlitTexture" and "_BlitScaleBias".</param>
    /// <param name="passIndex">Which pass of the shader draws.</param>
    public void Blit(CommandBuffer commands, Texture? source, Vector4 scaleBias, Material material, int passIndex)
    {
        commands.SetGlobalTexture(s_Texture, source);
        commands.SetGlobalVector(s_ScaleBias, scaleBias);
        commands.DrawMesh(m_Triangle, Matrix4x4.Identity, material, passIndex);
    }

    /// <summary>Queues the blit as an ordinary draw of this frame, sorted by the centre of its bounds.</summary>
    internal void Queue(RenderWorld world, in InstancedDrawSettings settings, Texture source)
    {
        m_Values.SetTexture(s_Texture, source);
        m_Values.SetVector(s_ScaleBias, new Vector4(1, 1, 0, 0));
        var place = Matrix4x4.CreateTranslation(settings.WorldBounds.Center);
        world.DrawInstanced(settings with { Properties = m_Values }, m_Triangle, 0, [place]);
    }

    public void Dispose() => m_Triangle.Destroy();
}
