namespace Engine.Rendering;

/// <summary>Decides how a frame's cameras are drawn.</summary>
public abstract class RenderPipeline : IDisposable
{
    public abstract void Render(RenderContext context, List<Camera> cameras);

    public void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    protected virtual void Dispose(bool disposing)
    {
    }
}
