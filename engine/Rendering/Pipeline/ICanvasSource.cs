namespace Engine.Rendering;

/// <summary>What rendering needs from the UI.</summary>
internal interface ICanvasSource
{
    /// <summary>A camera is about to be drawn: queues the canvases that stand before it.</summary>
    void QueueCanvases(CullingParameters view);

    /// <summary>Records the drawing of that part of the screen's UI that lies over the camera's picture.</summary>
    void DrawOverlay(Camera camera, CommandBuffer commands);
}
