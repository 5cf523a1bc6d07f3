/*
 * Calls subscribers synchronously, in the order in which they subscribed, and does nothing while
 * there are none; the raiser must pair begin with end, and an exception from a handler reaches it
 * and skips later handlers.
 */
namespace Engine.Rendering;

/// <summary>When a pipeline begins and ends a frame and each of its cameras.</summary>
public sealed class RenderEvents
{
    public event Action<IReadOnlyList<Camera>>? FrameBegins;

    public event Action<IReadOnlyList<Camera>>? FrameEnds;

    public event Action<Camera>? CameraBegins;

    public event Action<Camera>? CameraEnds;

    public void RaiseFrameBegins(IReadOnlyList<Camera> cameras) => FrameBegins?.Invoke(cameras);

    public void RaiseFrameEnds(IReadOnlyList<Camera> cameras) => FrameEnds?.Invoke(cameras);

    public void RaiseCameraBegins(Camera camera) => CameraBegins?.Invoke(camera);

    public void RaiseCameraEnds(Camera camera) => CameraEnds?.Invoke(camera);
}
