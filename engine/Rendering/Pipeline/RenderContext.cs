using System.Runtime.InteropServices;

namespace Engine.Rendering;

/// <summary>
/// What a pipeline draws through. Executed commands are collected in order in this frame's list, and go to the graphics
/// device on <see cref="Submit"/>; without a device they are only recorded.
/// </summary>
public sealed class RenderContext
{
    private readonly RenderWorld m_World;
    private readonly List<RenderCommand> m_Commands = [];
    private readonly FramePool<CullingResults> m_Culled = new(() => new CullingResults());
    private readonly FramePool<RendererList> m_Lists = new(() => new RendererList());
    private int m_Submitted;

    internal RenderContext(RenderWorld world) => m_World = world;

    /// <summary>All that was executed in this frame.</summary>
    public IReadOnlyList<RenderCommand> Commands => m_Commands;

    public RenderEvents Events => m_World.Events;

    /// <summary>Appends what the buffer has recorded; the buffer keeps it until it is cleared.</summary>
    public void Execute(CommandBuffer buffer) => m_Commands.AddRange(buffer.Recorded);

    public CullingResults Cull(in CullingParameters parameters)
    {
        CullingResults results = m_Culled.Take();
        results.Clear();
        m_World.Cull(parameters, results);
        return results;
    }

    public RendererList CreateRendererList(in RendererListSettings settings)
    {
        RendererList list = m_Lists.Take();
        list.Fill(settings);
        return list;
    }

    /// <summary>Adds the draw to the frame's list at once, ahead of commands in buffers that haven't been executed yet.</summary>
    public void DrawRenderers(in RendererListSettings settings) =>
        m_Commands.Add(new(RenderCommandKind.DrawRenderers) { Subject = CreateRendererList(settings) });

    /// <summary>Makes the camera's own view and projection those of what follows.</summary>
    public void SetUpCamera(Camera camera)
    {
        var buffer = CommandBuffer.Take();
        buffer.SetViewAndProjection(camera.WorldToCamera, camera.Projection);
        Execute(buffer);
        CommandBuffer.Return(buffer);
    }

    /// <summary>Draws the screen's UI into the current target, above all that was executed so far.</summary>
    public void DrawOverlayUi(Camera camera)
    {
        var buffer = CommandBuffer.Take();
        try
        {
            m_World.Canvases?.DrawOverlay(camera, buffer);
            Execute(buffer);
        }
        finally
        {
            CommandBuffer.Return(buffer);
        }
    }

    /// <summary>Gizmos belong to an editor; a game's window draws none.</summary>
    public void DrawGizmos(Camera camera, GizmoSubset subset) =>
        m_Commands.Add(new(RenderCommandKind.DrawGizmos) { Subject = camera, Number = (int)subset });

    /// <summary>Hands all that was executed since the last time to the graphics device.</summary>
    public void Submit()
    {
        if (m_World.Device is { } device)
        {
            foreach (ref readonly RenderCommand command in CollectionsMarshal.AsSpan(m_Commands)[m_Submitted..])
            {
                CommandPlayer.Play(command, device);
            }
        }

        m_Submitted = m_Commands.Count;
    }

    internal void BeginFrame()
    {
        m_Commands.Clear();
        m_Submitted = 0;
        m_Culled.Reset();
        m_Lists.Reset();
    }

    /// <summary>A pool whose items are all taken back when the next frame begins.</summary>
    private sealed class FramePool<T>(Func<T> create)
    {
        private readonly List<T> m_Items = [];
        private int m_Lent;

        public T Take()
        {
            if (m_Lent == m_Items.Count)
            {
                m_Items.Add(create());
            }

            return m_Items[m_Lent++];
        }

        public void Reset() => m_Lent = 0;
    }
}
