using System.Numerics;
using Engine;
using Engine.Rendering;

namespace GameApp;

/// <summary>Fits the cameras to the window's shape, so that the right half continues the left half's picture without a seam.</summary>
internal sealed class SplitView : Component
{
    /// <summary>Half the height to be seen, where the width allows it.</summary>
    [Stored("size")]
    private float m_Size = 5;

    /// <summary>There is nothing to be seen beyond this.</summary>
    [Stored("maxWidth")]
    private float m_MaxWidth = 10;

    [Stored("cameras")]
    private Camera[] m_Cameras = [];

    [Stored("rightHalf")]
    private Transform? m_RightHalf;

    protected override void OnLateFrame()
    {
        Vector2 screen = AppFacts.ScreenSize;
        float aspect = screen.X / screen.Y;
        float size = Math.Min(m_Size, m_MaxWidth / aspect / 2);
        foreach (Camera camera in m_Cameras)
        {
            camera.OrthographicSize = size;
        }

        m_RightHalf!.LocalPosition = new Vector3(size * aspect / 2, 0, 0);
    }
}
