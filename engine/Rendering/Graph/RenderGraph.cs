using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>
/// A list of passes with the textures that they use. Passes run in the order in which they were recorded, every one.
/// Its own textures are kept: a later recording of the frame that asks for the same gets the same, with what was drawn into it.
/// </summary>
public sealed class RenderGraph(string name) : IDisposable
{
    // Long enough to outlive a camera that draws every other frame, short enough for a window that is being resized.
    private const int KeptFrames = 4;

    private readonly List<(RenderTexture? Texture, Rect? Area)> m_Textures = [];
    private readonly List<KeptTexture> m_Kept = [];
    private readonly List<RenderGraphPass> m_Passes = [];
    private readonly Dictionary<Type, Stack<RenderGraphPass>> m_UnusedPasses = [];
    private RenderGraphParameters m_Parameters;
    private int m_Recording;
    private long m_Frame;
    private bool m_IsRecording;

    public string Name { get; } = name;

    /// <summary>How many textures of its own it keeps.</summary>
    public int TextureCount => m_Kept.Count;

    public void Begin(in RenderGraphParameters parameters)
    {
        if (m_IsRecording)
        {
            throw new InvalidOperationException($"Render graph {Name} is being recorded already, for {m_Parameters.ExecutionName}.");
        }

        m_IsRecording = true;
        m_Recording++;
        m_Parameters = parameters;
    }

    /// <summary>Takes in a texture that lives outside of the graph; none is the screen.</summary>
    /// <param name="texture">What is drawn into.</param>
    /// <param name="area">The part of it that passes draw into, in pixels.</param>
    public TextureHandle Import(RenderTexture? texture, Rect area) => Add(texture, area);

    public TextureHandle CreateTexture(in GraphTextureDescription description)
    {
        foreach (KeptTexture kept in m_Kept)
        {
            if (kept.Recording != m_Recording && kept.Description == description)
            {
                kept.Recording = m_Recording;
                kept.Frame = m_Frame;
                return Add(kept.Texture, null);
            }
        }

        var texture = new RenderTexture(description.Texture)
        {
            Name = description.Name,
            FilterMode = description.FilterMode,
            WrapMode = description.WrapMode,
        };
        m_Kept.Add(new KeptTexture(description, texture) { Recording = m_Recording, Frame = m_Frame });
        return Add(texture, null);
    }

    public RendererList CreateRendererList(in RendererListSettings settings) => m_Parameters.Context.CreateRendererList(settings);

    /// <summary>The texture behind a handle of the current recording; none is the screen.</summary>
    public RenderTexture? Resolve(TextureHandle handle) => Find(handle).Texture;

    /// <summary>Adds a pass. Its data are empty or hold what an earlier pass left: the caller sets every member.</summary>
    public RenderGraphPass<TData> AddPass<TData>(string name, ProfilingSampler sampler)
        where TData : class, new()
    {
        if (!m_IsRecording)
        {
            throw new InvalidOperationException($"Render graph {Name} isn't being recorded.");
        }

        if (!m_UnusedPasses.TryGetValue(typeof(TData), out Stack<RenderGraphPass>? unused))
        {
            m_UnusedPasses.Add(typeof(TData), unused = new Stack<RenderGraphPass>());
        }

        RenderGraphPass<TData> pass = unused.TryPop(out RenderGraphPass? used)
            ? (RenderGraphPass<TData>)used
            : new RenderGraphPass<TData>(unused);
        pass.Reset(name, sampler);
        m_Passes.Add(pass);
        return pass;
    }

    /// <summary>Ends the recording and runs its passes.</summary>
    public void Execute()
    {
        try
        {
            var context = new RenderGraphContext(this, m_Parameters.Context, m_Parameters.Commands);
            foreach (RenderGraphPass pass in m_Passes)
            {
                using (pass.Sampler.Open(context.Commands))
                {
                    SetTargets(pass, context.Commands);
                    pass.Run(context);
                }
            }
        }
        finally
        {
            Abandon();
        }
    }

    /// <summary>Ends the recording without running anything.</summary>
    public void Abandon()
    {
        foreach (RenderGraphPass pass in m_Passes)
        {
            pass.GoBack();
        }

        m_Passes.Clear();
        m_Textures.Clear();
        m_Parameters = default;
        m_IsRecording = false;
    }

    /// <summary>Lets go of textures that no camera has asked for in the last frames.</summary>
    public void EndFrame()
    {
        m_Frame++;
        for (int i = m_Kept.Count - 1; i >= 0; i--)
        {
            if (m_Frame - m_Kept[i].Frame > KeptFrames)
            {
                m_Kept[i].Texture.Destroy();
                m_Kept.RemoveAt(i);
            }
        }
    }

    public void Dispose()
    {
        foreach (KeptTexture kept in m_Kept)
        {
            kept.Texture.Destroy();
        }

        m_Kept.Clear();
    }

    private void SetTargets(RenderGraphPass pass, CommandBuffer commands)
    {
        if (!pass.Color.IsValid && !pass.Depth.IsValid)
        {
            return;
        }

        (RenderTexture? color, Rect? area) = pass.Color.IsValid ? Find(pass.Color) : Find(pass.Depth);
        RenderTexture? depth = pass.Depth.IsValid ? Find(pass.Depth).Texture : null;
        commands.SetTarget(color, depth == color ? null : depth);
        if (area is { } part)
        {
            commands.SetViewport(part);
        }
    }

    private TextureHandle Add(RenderTexture? texture, Rect? area)
    {
        m_Textures.Add((texture, area));
        return new TextureHandle(m_Textures.Count - 1, m_Recording, isScreen: texture is null);
    }

    private (RenderTexture? Texture, Rect? Area) Find(TextureHandle handle) => handle.Recording == m_Recording && m_IsRecording
        ? m_Textures[handle.Index]
        : throw new InvalidOperationException($"The texture doesn't belong to the current recording of render graph {Name}.");

    private sealed class KeptTexture(GraphTextureDescription description, RenderTexture texture)
    {
        public GraphTextureDescription Description { get; } = description;

        public RenderTexture Texture { get; } = texture;

        public int Recording { get; set; }

        public long Frame { get; set; }
    }
}
