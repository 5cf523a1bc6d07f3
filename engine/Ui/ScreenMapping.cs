using System.Numerics;
using Engine.Rendering;

namespace Engine.Ui;

/// <summary>How the plane that a canvas lies in is seen on the screen.</summary>
internal static class ScreenMapping
{
    /// <summary>From the world to pixels of the screen. Without a camera the two are the same.</summary>
    public static Matrix4x4 Of(Camera? camera, Vector3 pointOfPlane)
    {
        if (!camera.IsAlive())
        {
            return Matrix4x4.Identity;
        }

        // Within the viewport of another camera a canvas takes that one's shape, and isn't stretched.
        Rect pixels = camera.Host.PixelRect;
        var toPixels = Matrix4x4.CreateScale(camera.Aspect * pixels.Height / 2, pixels.Height / 2, 1);
        Matrix4x4 seen = camera.WorldToCamera * camera.Projection * toPixels;

        // All points of a plane that faces the camera are equally far away.
        float distance = Vector4.Transform(pointOfPlane, seen).W;
        seen *= 1 / distance;
        seen.M41 += pixels.Center.X;
        seen.M42 += pixels.Center.Y;
        seen.M14 = seen.M24 = seen.M34 = 0;
        seen.M44 = 1;
        return seen;
    }
}
