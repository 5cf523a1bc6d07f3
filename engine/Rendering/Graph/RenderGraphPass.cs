namespace Engine.Rendering;

public enum DepthAccess
{
    Read,
    Write,
    ReadWrite,
}

/// <summary>One pass of a render graph. It is filled while recording and run when the graph executes.</summary>
public abstract class RenderGraphPass
{
    /// <summary>No effect: among the commands a pass goes by its sampler's name.</summary>
    public string Name { get; private set; } = "";

    internal ProfilingSampler Sampler { get; private set; } = null!;

    internal TextureHandle Color { get; private set; }

    internal TextureHandle Depth { get; private set; }

    /// <summary>Says what colours are drawn into.</summary>
    public TextureHandle UseColor(TextureHandle target) => Color = target;

    /// <summary>Sets the depth target. OpenGL ignores the access, which only documents the caller's intent.</summary>
    public TextureHandle UseDepth(TextureHandle target, DepthAccess access)
    {
        _ = access;
        return Depth = target;
    }

    internal void Reset(string name, ProfilingSampler sampler)
    {
        Name = name;
        Sampler = sampler;
        Color = default;
        Depth = default;
    }

    internal abstract void Run(in RenderGraphContext context);

    internal abstract void GoBack();
}

/// <inheritdoc/>
public sealed class RenderGraphPass<TData> : RenderGraphPass
    where TData : class, new()
{
    private readonly Stack<RenderGraphPass> m_Unused;
    private Action<TData, RenderGraphContext>? m_Function;

    internal RenderGraphPass(Stack<RenderGraphPass> unused) => m_Unused = unused;

    /// <summary>What the pass's function is given.</summary>
    public TData Data { get; } = new();

    /// <summary>Pass a static function, which allocates nothing per frame; it gets all that it needs from <see cref="Data"/>.</summary>
    public void SetFunction(Action<TData, RenderGraphContext> function) => m_Function = function;

    internal override void Run(in RenderGraphContext context) => m_Function?.Invoke(Data, context);

    internal override void GoBack()
    {
        m_Function = null;
        m_Unused.Push(this);
    }
}
