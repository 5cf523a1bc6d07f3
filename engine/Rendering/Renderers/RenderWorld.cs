using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>What cameras can see of a world: its renderers, and the instanced draws that were queued for this frame.</summary>
public sealed class RenderWorld
{
    private readonly List<Camera> m_Cameras = [];
    private readonly List<Camera> m_FrameCameras = [];
    private readonly ObjectList<Renderer> m_Renderers = [];
    private readonly List<InstancedDraw> m_Draws = [];
    private readonly List<InstancedDraw> m_SpentDraws = [];
    private readonly ObjectPool<InstancedDraw> m_DrawPool = new(() => new InstancedDraw());
    private RenderPipelineAsset? m_PipelineAsset;
    private RenderPipeline? m_Pipeline;
    private long m_LastOrder;

    internal RenderWorld(World world)
    {
        Context = new RenderContext(this);
        world.Loop.Attach(LoopPhase.Cameras, Render);
        world.Loop.Closing += DisposePipeline;
    }

    /// <summary>The device that the frames go to; without one they are only recorded.</summary>
    public GraphicsDevice? Device { get; set; }

    public RenderContext Context { get; }

    public RenderEvents Events { get; } = new();

    internal ICanvasSource? Canvases { get; set; }

    /// <summary>Queues a part of a mesh to be drawn at many places in this frame. All that is given is copied.</summary>
    public void DrawInstanced(in InstancedDrawSettings settings, Mesh mesh, int subMesh, ReadOnlySpan<Matrix4x4> places)
    {
        if (places.IsEmpty)
        {
            return;
        }

        InstancedDraw draw = m_DrawPool.Take();
        draw.Fill(settings, mesh, subMesh, places);
        draw.Order = ++m_LastOrder;
        m_Draws.Add(draw);
    }

    internal void Add(Camera camera) => m_Cameras.Add(camera);

    internal void Remove(Camera camera) => m_Cameras.Remove(camera);

    internal void Add(Renderer renderer)
    {
        renderer.Order = ++m_LastOrder;
        m_Renderers.Add(renderer);
    }

    internal void Remove(Renderer renderer) => m_Renderers.Remove(renderer);

    internal void Cull(in CullingParameters parameters, CullingResults results)
    {
        parameters.Camera.Host = parameters.Host;
        int lasting = m_Draws.Count;
        LifeCycle.Guard((Canvases, parameters), static call => call.Canvases?.QueueCanvases(call.parameters));
        foreach (Renderer renderer in m_Renderers.Items)
        {
            if ((parameters.LayerMask & (1 << renderer.Owner.Layer)) == 0)
            {
                continue;
            }

            // Once per camera: a CameraBegins handler may have moved or shown objects for this camera.
            renderer.Refresh();
            if (parameters.Sees(renderer.WorldBounds))
            {
                results.Renderers.Add(renderer);
            }
        }

        foreach (InstancedDraw draw in m_Draws)
        {
            InstancedDrawSettings settings = draw.Settings;
            if ((parameters.LayerMask & (1 << settings.Layer)) != 0 && (settings.Camera is null || settings.Camera == parameters.Camera)
                && parameters.Sees(settings.WorldBounds))
            {
                results.Draws.Add(draw);
            }
        }

        // A camera that is drawn again, as the overlay of a second stack, gets its canvases anew.
        m_SpentDraws.AddRange(CollectionsMarshal.AsSpan(m_Draws)[lasting..]);
        m_Draws.RemoveRange(lasting, m_Draws.Count - lasting);
    }

    private void Render()
    {
        Context.BeginFrame();
        try
        {
            if (m_Cameras.Count > 0 && GetPipeline() is { } pipeline)
            {
                m_FrameCameras.Clear();
                m_FrameCameras.AddRange(m_Cameras);
                pipeline.Render(Context, m_FrameCameras);
            }
        }
        finally
        {
            m_Draws.AddRange(m_SpentDraws);
            m_SpentDraws.Clear();
            foreach (InstancedDraw draw in m_Draws)
            {
                m_DrawPool.Return(draw);
            }

            m_Draws.Clear();
        }
    }

    private RenderPipeline? GetPipeline()
    {
        if (m_PipelineAsset != GraphicsSettings.PipelineAsset)
        {
            DisposePipeline();
            m_PipelineAsset = GraphicsSettings.PipelineAsset;
            m_Pipeline = m_PipelineAsset?.CreatePipeline();
        }

        return m_Pipeline;
    }

    private void DisposePipeline()
    {
        m_Pipeline?.Dispose();
        m_Pipeline = null;
        m_PipelineAsset = null;
    }
}
