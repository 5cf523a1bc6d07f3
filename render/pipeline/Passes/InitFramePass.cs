/*
 * Records the pass that publishes a camera's global shader values: depth conversion, target sizes,
 * matrices and time. Execute copies the rendering data, and the recorded function sets the camera
 * variables first and the time vectors after them. The values are global, so they hold for later
 * draws until another camera's pass replaces them.
 */
using System.Numerics;
using Engine;
using Engine.Graphics;
using Engine.Rendering;

namespace Render.Pipeline.Passes;

/// <summary>Tells all shaders about the camera and the time, before anything is drawn for it.</summary>
public static class InitFramePass
{
    private static readonly ProfilingSampler sampler_initFrame = new("InitFrame");

    public static void Execute(RenderGraph renderGraph, ref RenderingData renderingData, bool targetIsBackbuffer)
    {
        RenderGraphPass<PassData> pass = renderGraph.AddPass<PassData>("InitFrame", sampler_initFrame);
        pass.Data.renderingData = renderingData;
        pass.Data.targetIsBackbuffer = targetIsBackbuffer;
        pass.SetFunction(static (data, context) =>
        {
            ref CameraData cameraData = ref data.renderingData.cameraData;
            // An overlay camera skips the context's camera setup but still gets its own shader
            // variables below.
            if (cameraData.renderType == CameraRenderType.Base)
            {
                context.Context.SetUpCamera(cameraData.camera);
            }

            // Anything other than the back buffer is treated as flipped, which affects the
            // projection sign and the inverse projection.
            SetPerCameraShaderVariables(context.Commands, ref cameraData, isTargetFlipped: !data.targetIsBackbuffer);
            FrameTime time = cameraData.camera.Time;
            SetShaderTimeValues(context.Commands, time.Now, time.Delta, time.SmoothDelta);
        });
    }

    private static void SetPerCameraShaderVariables(CommandBuffer cmd, ref CameraData cameraData, bool isTargetFlipped)
    {
        Camera camera = cameraData.camera;
        float near = camera.Near;
        float far = camera.Far;
        // A plane at zero gives an inverse of 0 and not infinity, which keeps the products below
        // finite.
        float invNear = IsApproximatelyZero(near) ? 0 : 1 / near;
        float invFar = IsApproximatelyZero(far) ? 0 : 1 / far;
        // Constants for turning depth d into a fraction of the far distance as 1 / (x * d + y).
        // With near 0.5 and far 100, x is -199 and y is 200: d = 0 gives 0.005, which is near /
        // far, and d = 1 gives 1. Z and W are the same pair divided by far, for distances in world
        // units.
        float zc0 = 1 - (far * invNear);
        float zc1 = far * invNear;
        var zBufferParams = new Vector4(zc0, zc1, zc0 * invFar, zc1 * invFar);
        // With reversed depth the near plane lies at 1, so d is replaced by 1 - d. The example
        // becomes x = 199 and y = 1. Y and W must be updated before X and Z change sign, because
        // they need the old values.
        if (GraphicsFacts.DepthIsReversed)
        {
            zBufferParams.Y += zBufferParams.X;
            zBufferParams.X = -zBufferParams.X;
            zBufferParams.W += zBufferParams.Z;
            zBufferParams.Z = -zBufferParams.Z;
        }

        float pixelWidth = camera.PixelWidth;
        float pixelHeight = camera.PixelHeight;
        // The target's size can differ from the camera's pixel size, so shaders get both, as
        // screenParams and scaledScreenParams.
        float targetWidth = cameraData.cameraTargetDescriptor.Width;
        float targetHeight = cameraData.cameraTargetDescriptor.Height;

        // Shaders rely on the sign, though nothing is turned upside down here.
        cmd.SetGlobalVector(ShaderPropertyId.projectionParams, new Vector4(isTargetFlipped ? -1 : 1, near, far, invFar));
        cmd.SetGlobalVector(ShaderPropertyId.worldSpaceCameraPos, new Vector4(cameraData.worldSpaceCameraPos, 0));
        cmd.SetGlobalVector(ShaderPropertyId.screenParams, new Vector4(
            pixelWidth, pixelHeight, 1 + (1 / pixelWidth), 1 + (1 / pixelHeight)));
        cmd.SetGlobalVector(ShaderPropertyId.scaledScreenParams, new Vector4(
            targetWidth, targetHeight, 1 + (1 / targetWidth), 1 + (1 / targetHeight)));
        cmd.SetGlobalVector(ShaderPropertyId.zBufferParams, zBufferParams);
        // A size of 5 and an aspect ratio of 2 give 10 and 5. The last component tells shaders
        // whether the camera is orthographic.
        cmd.SetGlobalVector(ShaderPropertyId.orthoParams, new Vector4(
            camera.OrthographicSize * cameraData.aspectRatio, camera.OrthographicSize, 0, camera.IsOrthographic ? 1 : 0));
        cmd.SetGlobalVector(ShaderPropertyId.screenSize, new Vector4(targetWidth, targetHeight, 1 / targetWidth, 1 / targetHeight));
        SetCameraMatrices(cmd, ref cameraData, setInverseMatrices: true, isTargetFlipped);
    }

    // A matrix product applies its left factor first.
    private static void SetCameraMatrices(CommandBuffer cmd, ref CameraData cameraData, bool setInverseMatrices, bool isTargetFlipped)
    {
        Matrix4x4 view = cameraData.GetViewMatrix();
        // Takes the projection as stored; only the inverse below is built from the device's
        // version.
        cmd.SetViewAndProjection(view, cameraData.GetProjectionMatrix());
        if (!setInverseMatrices)
        {
            return;
        }

        Matrix4x4.Invert(view, out Matrix4x4 inverseView);
        // Inverts the device projection for this target's orientation, so that it matches the
        // depth and position values shaders read back.
        Matrix4x4.Invert(cameraData.GetGPUProjectionMatrix(isTargetFlipped), out Matrix4x4 inverseProjection);
        // Applied after the view, the scale negates camera space Z only, giving the opposite depth
        // direction to the view matrix. Its inverse is computed separately because it differs from
        // inverseView.
        Matrix4x4 worldToCamera = view * Matrix4x4.CreateScale(1, 1, -1);
        Matrix4x4.Invert(worldToCamera, out Matrix4x4 cameraToWorld);
        cmd.SetGlobalMatrix(ShaderPropertyId.worldToCameraMatrix, worldToCamera);
        cmd.SetGlobalMatrix(ShaderPropertyId.cameraToWorldMatrix, cameraToWorld);
        cmd.SetGlobalMatrix(ShaderPropertyId.inverseViewMatrix, inverseView);
        cmd.SetGlobalMatrix(ShaderPropertyId.inverseProjectionMatrix, inverseProjection);
        // Undoing view then projection runs backwards: the projection is undone first, so its
        // inverse is the left factor.
        cmd.SetGlobalMatrix(ShaderPropertyId.inverseViewAndProjectionMatrix, inverseProjection * inverseView);
    }

    private static void SetShaderTimeValues(CommandBuffer cmd, float time, float deltaTime, float smoothDeltaTime)
    {
        // Several speeds of one clock: at 20 seconds this holds 1, 20, 40 and 60.
        cmd.SetGlobalVector(ShaderPropertyId.time, new Vector4(time * 0.05f, time, time + time, time * 3));
        // Sine and cosine use an eighth, a quarter, a half and the whole of the time, in the same
        // component order.
        cmd.SetGlobalVector(ShaderPropertyId.sinTime, new Vector4(
            MathF.Sin(time * 0.125f), MathF.Sin(time * 0.25f), MathF.Sin(time * 0.5f), MathF.Sin(time)));
        cmd.SetGlobalVector(ShaderPropertyId.cosTime, new Vector4(
            MathF.Cos(time * 0.125f), MathF.Cos(time * 0.25f), MathF.Cos(time * 0.5f), MathF.Cos(time)));
        cmd.SetGlobalVector(ShaderPropertyId.deltaTime, new Vector4(deltaTime, 1 / deltaTime, smoothDeltaTime, 1 / smoothDeltaTime));
        cmd.SetGlobalVector(ShaderPropertyId.timeParameters, new Vector4(time, MathF.Sin(time), MathF.Cos(time), 0));
    }

    /// <summary>
    /// The limit is about 1.1e-44, so only zero and the very smallest floats count; a near plane of
    /// 0.01 is far above it.
    /// </summary>
    private static bool IsApproximatelyZero(float value) => MathF.Abs(value) < 8 * float.Epsilon;

    private sealed class PassData
    {
        public RenderingData renderingData;
        public bool targetIsBackbuffer;
    }
}
