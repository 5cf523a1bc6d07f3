using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Records what is to be drawn. Nothing happens until a render context executes it and submits.</summary>
public sealed class CommandBuffer
{
    private static readonly ObjectPool<CommandBuffer> s_Pool = new(() => new CommandBuffer(), buffer => buffer.Clear());

    private readonly List<RenderCommand> m_Commands = [];

    private CommandBuffer()
    {
    }

    /// <summary>How many have been taken and not yet returned.</summary>
    public static int LentCount { get; private set; }

    public static CommandBuffer Take()
    {
        LentCount++;
        return s_Pool.Take();
    }

    public static void Return(CommandBuffer buffer)
    {
        LentCount--;
        s_Pool.Return(buffer);
    }

    public void Clear() => m_Commands.Clear();

    /// <param name="color">None for the screen, with its own depth.</param>
    /// <param name="depth">None for the colour target's own.</param>
    /// <param name="load">What the target holds at first.</param>
    /// <param name="store">What becomes of its picture afterwards.</param>
    public void SetTarget(
        RenderTexture? color, RenderTexture? depth = null, LoadAction load = LoadAction.Load, StoreAction store = StoreAction.Store) =>
        Add(new(RenderCommandKind.SetTarget) { Subject = color, Object = depth, Load = load, Store = store });

    /// <summary>Setting a target resets the viewport to the whole target.</summary>
    public void SetViewport(Rect area) =>
        Add(new(RenderCommandKind.SetViewport) { Vector = new Vector4(area.X, area.Y, area.Width, area.Height) });

    public void Clear(ClearFlags flags, Color color) =>
        Add(new(RenderCommandKind.Clear) { Number = (int)flags, Vector = new Vector4(color.R, color.G, color.B, color.A) });

    public void SetGlobalVector(int id, Vector4 value) => Add(new(RenderCommandKind.SetVector) { Number = id, Vector = value });

    public void SetGlobalMatrix(int id, in Matrix4x4 value) => Add(new(RenderCommandKind.SetMatrix) { Number = id, Matrix = value });

    public void SetGlobalTexture(int id, Texture? value) => Add(new(RenderCommandKind.SetTexture) { Number = id, Subject = value });

    /// <summary>Sets the three matrices that place what is drawn.</summary>
    public void SetViewAndProjection(in Matrix4x4 view, in Matrix4x4 projection)
    {
        SetGlobalMatrix(BuiltInProperty.View, view);
        SetGlobalMatrix(BuiltInProperty.Projection, projection);
        SetGlobalMatrix(BuiltInProperty.ViewProjection, view * projection);
    }

    public void DrawRenderers(RendererList renderers) => Add(new(RenderCommandKind.DrawRenderers) { Subject = renderers });

    public void DrawMesh(Mesh mesh, in Matrix4x4 place, Material material, int passIndex) =>
        Add(new(RenderCommandKind.DrawMesh) { Subject = mesh, Object = material, Matrix = place, Number = passIndex });

    /// <summary>Copies colours as they are. None is the screen.</summary>
    public void CopyTexture(RenderTexture? source, RenderTexture? destination) =>
        Add(new(RenderCommandKind.CopyTexture) { Subject = source, Object = destination });

    public void BeginSample(ProfilingSampler sampler) => Add(new(RenderCommandKind.BeginSample) { Subject = sampler });

    public void EndSample(ProfilingSampler sampler) => Add(new(RenderCommandKind.EndSample) { Subject = sampler });

    internal ReadOnlySpan<RenderCommand> Recorded => CollectionsMarshal.AsSpan(m_Commands);

    private void Add(in RenderCommand command) => m_Commands.Add(command);
}
