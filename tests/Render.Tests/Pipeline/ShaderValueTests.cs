/*
 * Checks the vectors and matrices that the pipeline hands to shaders for each camera. Each test
 * sets up cameras on a PipelineStage without a window, runs a frame and looks the values up by
 * name in the recorded commands, so no pixels are involved. Vectors gathers what the first camera
 * sets, Matrix takes the last value of a name, and the Equal helpers compare with a small
 * tolerance. The lookups count on the command list holding the latest frame alone, since several
 * tests run more than one.
 */
using System.Numerics;
using Engine;
using Engine.Graphics;
using Engine.Rendering;
using Render.Pipeline;

namespace Render.Tests.Pipeline;

public sealed class ShaderValueTests
{
    /// <summary>
    /// The four numbers turn a depth d into a distance by 1 / (z * d + w), here with near 1 and far
    /// 101. Normally d = 0 gives 1 / 1 = 1 and d = 1 gives 1 / (1 / 101) = 101; with reversed depth
    /// the two ends change places.
    /// </summary>
    [Theory]
    [InlineData(false, -100f, 101f, -100f / 101f, 1f)]
    [InlineData(true, 100f, 1f, 100f / 101f, 1f / 101f)]
    public void DepthParametersFollowTheDevice(bool isReversed, float x, float y, float z, float w)
    {
        using var stage = new PipelineStage();
        Camera camera = stage.AddCamera("main");
        (camera.Near, camera.Far) = (1, 101);
        GraphicsFacts.DepthIsReversed = isReversed;
        try
        {
            stage.RunFrame();
        }
        finally
        {
            GraphicsFacts.DepthIsReversed = false;
        }

        Equal(new Vector4(x, y, z, w), Vectors(stage)["_ZBufferParams"]);
    }

    /// <summary>
    /// The viewport is half of 64 pixels wide and 32 high, hence 32 by 32 and an aspect of 1, which
    /// makes both half extents 2 for an orthographic size of 2. The X of _ProjectionParams is -1
    /// while the stack holds an overlay and 1 once it is empty.
    /// </summary>
    [Fact]
    public void CameraAndTimeAreTold()
    {
        using var stage = new PipelineStage();
        Camera camera = stage.AddCamera("main");
        camera.Transform.Position = new Vector3(3, 4, -5);
        camera.Viewport = new Rect(0, 0, 0.5f, 1);
        camera.OrthographicSize = 2;
        camera.GetSimple2DCameraAdditionalData()!.cameraStack!.Add(stage.AddCamera("overlay", CameraRenderType.Overlay));

        stage.RunFrame(seconds: 0);
        Dictionary<string, Vector4> first = Vectors(stage);
        Equal(new Vector4(-1, 0, 10, 0.1f), first["_ProjectionParams"]);
        Equal(new Vector4(3, 4, -5, 0), first["_WorldSpaceCameraPos"]);
        Equal(new Vector4(32, 32, 1 + (1 / 32f), 1 + (1 / 32f)), first["_ScreenParams"]);
        Equal(new Vector4(32, 32, 1 / 32f, 1 / 32f), first["_ScreenSize"]);
        Equal(new Vector4(2, 2, 0, 1), first["engine_OrthoParams"]);
        // Without a near plane its reciprocal counts as 0.
        Equal(new Vector4(1, 0, 0.1f, 0), first["_ZBufferParams"]);
        Equal(Vector4.Zero, first["_Time"]);
        Equal(Vector4.One, first["_CosTime"]);
        Equal(new Vector4(0, 0, 1, 0), first["_TimeParameters"]);

        stage.RunFrame(seconds: 2);
        // Time has run from 0 to 2 seconds: _Time holds a twentieth, one, two and three times
        // that, _SinTime the sines of an eighth, a quarter, a half and the whole.
        Equal(new Vector4(0.1f, 2, 4, 6), Vectors(stage)["_Time"]);
        Equal(new Vector4(MathF.Sin(0.25f), MathF.Sin(0.5f), MathF.Sin(1), MathF.Sin(2)), Vectors(stage)["_SinTime"]);

        camera.GetSimple2DCameraAdditionalData()!.cameraStack!.Clear();
        stage.RunFrame();
        Assert.Equal(1, Vectors(stage)["_ProjectionParams"].X);
    }

    [Fact]
    public void MatricesLeadIntoTheCameraAndBack()
    {
        using var stage = new PipelineStage();
        Camera camera = stage.AddCamera("main");
        camera.IsOrthographic = false;
        // A perspective projection needs a near plane above 0, which AddCamera doesn't give.
        camera.Near = 1;
        camera.Transform.Position = new Vector3(1, 2, -3);
        camera.Transform.Rotation = Quaternion.CreateFromYawPitchRoll(0.5f, 0.2f, 0.1f);

        stage.RunFrame();

        // Three units ahead of the camera: negative in the view's space, positive in the camera's own.
        Vector3 ahead = camera.Transform.Position + Vector3.Transform(new Vector3(0, 0, 3), camera.Transform.Rotation);
        Equal(new Vector3(0, 0, -3), Vector3.Transform(ahead, Matrix(stage, "engine_View")));
        Equal(new Vector3(0, 0, 3), Vector3.Transform(ahead, Matrix(stage, "engine_WorldToCamera")));
        Equal(ahead, Vector3.Transform(new Vector3(0, 0, 3), Matrix(stage, "engine_CameraToWorld")));
        // The point goes through clip space and back. The division by W is needed because the
        // inverse of a perspective projection gives the point only up to a factor.
        var clip = Vector4.Transform(ahead, Matrix(stage, "engine_ViewProjection"));
        var back = Vector4.Transform(clip, Matrix(stage, "engine_InverseViewProjection"));
        Equal(ahead, new Vector3(back.X, back.Y, back.Z) / back.W);
    }

    /// <summary>
    /// The overlay's viewport is a quarter of the width, so its own aspect is 16 / 32 = 0.5, while
    /// the base camera has 64 / 32 = 2. An orthographic overlay keeps its own projection; a
    /// perspective one has its horizontal scale worked out anew as M22 / 2.
    /// </summary>
    [Fact]
    public void PerspectiveOverlayTakesTheShapeOfItsBaseCamera()
    {
        using var stage = new PipelineStage();
        Camera main = stage.AddCamera("main");
        Camera overlay = stage.AddCamera("overlay", CameraRenderType.Overlay);
        main.GetSimple2DCameraAdditionalData()!.cameraStack!.Add(overlay);
        overlay.Viewport = new Rect(0, 0, 0.25f, 1);

        stage.RunFrame();
        Assert.Equal(overlay.Projection.M11, Matrix(stage, "glstate_matrix_projection").M11);

        overlay.IsOrthographic = false;
        overlay.Near = 1;
        stage.RunFrame();
        Assert.Equal(overlay.Projection.M22 / main.Aspect, Matrix(stage, "glstate_matrix_projection").M11, 5);
    }

    /// <summary>What the frame's first camera sets.</summary>
    private static Dictionary<string, Vector4> Vectors(PipelineStage stage)
    {
        var values = new Dictionary<string, Vector4>();
        foreach (RenderCommand command in stage.Rendering.Context.Commands)
        {
            // The first name that comes a second time ends the search, as it is taken for the
            // start of the next camera. Commands of other kinds are passed over before TryAdd is
            // tried.
            if (command.Kind == RenderCommandKind.SetVector && !values.TryAdd(command.Name, command.Vector))
            {
                break;
            }
        }

        return values;
    }

    /// <summary>
    /// With several cameras this is the value of the one drawn last, such as an overlay. It throws
    /// if the name was never set.
    /// </summary>
    private static Matrix4x4 Matrix(PipelineStage stage, string name) =>
        stage.Rendering.Context.Commands.Last(c => c.Kind == RenderCommandKind.SetMatrix && c.Name == name).Matrix;

    /// <summary>
    /// Measures the distance of the whole vectors, not of each component. A NaN fails too, since no
    /// comparison with it is true.
    /// </summary>
    private static void Equal(Vector4 expected, Vector4 actual) =>
        Assert.True(Vector4.Distance(expected, actual) < 0.0001f, $"Expected {expected}, not {actual}.");

    private static void Equal(Vector3 expected, Vector3 actual) => Equal(new Vector4(expected, 0), new Vector4(actual, 0));
}
