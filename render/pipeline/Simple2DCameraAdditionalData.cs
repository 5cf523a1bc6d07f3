using Engine;
using Engine.Rendering;

namespace Render.Pipeline;

/// <summary>Makes a camera one of the pipeline's. A game's camera without it isn't drawn.</summary>
[Requires(typeof(Camera))]
[AtMostOne]
public sealed class Simple2DCameraAdditionalData : Component
{
    [Stored]
    private CameraRenderType m_CameraType = CameraRenderType.Base;

    [Stored]
    private List<Camera?> m_Cameras = [];

    /// <summary>Whether an overlay camera clears the depth first, and so draws over everything before it.</summary>
    [Stored]
    public bool clearDepth;

    private Camera? m_Camera;

    // Scenes store these too, though nothing reads them yet.
#pragma warning disable CS0169, CS0414
    [Stored]
    private bool m_StopNaN;

    [Stored]
    private bool m_Dithering;

    [Stored]
    private bool m_ClearDepth = true;

    [Stored]
    private AntialiasingMode m_Antialiasing = AntialiasingMode.None;

    [Stored]
    private int m_VolumeLayerMask = 1;
#pragma warning restore CS0169, CS0414

    public CameraRenderType renderType
    {
        get => m_CameraType;
        set => m_CameraType = value;
    }

    /// <summary>The overlay cameras of a base camera, in drawing order, to be changed in place.</summary>
    public List<Camera?>? cameraStack
    {
        get
        {
            if (m_CameraType == CameraRenderType.Base)
            {
                return m_Cameras;
            }

            EngineConsole.Warning(
                $"{camera?.Name}: This camera is of {m_CameraType.GetName()} type. Only Base cameras can have a camera stack.");
            return null;
        }
    }

    internal Camera? camera
    {
        get
        {
            if (!m_Camera.IsAlive())
            {
                m_Camera = GetComponent<Camera>();
            }

            return m_Camera;
        }
    }

    public void UpdateCameraStack()
    {
        int removed = m_Cameras.RemoveAll(static entry => !entry.IsAlive());
        if (removed > 0)
        {
            EngineConsole.Warning($"{Name}: {removed} camera overlay{(removed > 1 ? "s" : "")}"
                + " no longer exists and will be removed from the camera stack.");
        }
    }
}
