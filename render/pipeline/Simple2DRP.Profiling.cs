/*
 * Holds the named samplers with which the pipeline times its work: fixed ones for single steps,
 * one for each Simple2DRPProfileId, and one for each camera, made when it is first drawn. Callers
 * open a sampler in a using statement, so the measurement ends even if the step throws, or hand it
 * to a pass. All of them are static and so are shared by every pipeline instance.
 */
using Engine.Rendering;

namespace Render.Pipeline;

public sealed partial class Simple2DRP
{
    internal static class Profiling
    {
        public static readonly ProfilingSampler setupCamera = new("Setup Camera Parameters");
        public static readonly ProfilingSampler setPerCameraShaderVariables = new("Set Per Camera Shader Variables");
        public static readonly ProfilingSampler setupFrameData = new("Setup Native RenderPass FrameData");
        public static readonly ProfilingSampler initializeCameraData = new("InitializeCameraData");
        public static readonly ProfilingSampler initializeStackedCameraData = new("InitializeStackedCameraData");
        public static readonly ProfilingSampler beginCameraRendering = new("BeginCameraRendering");
        public static readonly ProfilingSampler endCameraRendering = new("EndCameraRendering");
        public static readonly ProfilingSampler initializeAdditionalCameraData = new("InitializeAdditionalCameraData");
        public static readonly ProfilingSampler beginContextRendering = new("BeginContextRendering");
        public static readonly ProfilingSampler endContextRendering = new("EndContextRendering");
        /// <summary>
        /// This sampler and the next two are handed to DrawObjectsPass, which keeps the three
        /// drawing passes apart in a profile.
        /// </summary>
        public static readonly ProfilingSampler renderDepthOnly = new("Render Depth Only");
        public static readonly ProfilingSampler renderOpaque = new("Render Opaque");
        public static readonly ProfilingSampler renderTransparent = new("Render Transparent");
        /// <summary>
        /// Opened around the context's Submit alone, so its time isn't counted in the camera's own
        /// sampler.
        /// </summary>
        public static readonly ProfilingSampler submit = new("Context Submit");

        /// <summary>
        /// Keyed by the instance id, so the table itself holds no reference to a camera.
        /// </summary>
        private static readonly Dictionary<int, ProfilingSampler> s_HashSamplerCache = [];
        /// <summary>
        /// GetNames sorts by value, so a name's place equals its value only while the members run
        /// 0, 1, 2 without gaps or repeats. With values 0 and 2, the second sampler would sit at 1.
        /// </summary>
        private static readonly ProfilingSampler[] s_ById =
            [.. Enum.GetNames<Simple2DRPProfileId>().Select(name => new ProfilingSampler(name))];

        /// <summary>
        /// A value beyond the named members throws an IndexOutOfRangeException.
        /// </summary>
        public static ProfilingSampler Get(Simple2DRPProfileId id) => s_ById[(int)id];

        /// <summary>The camera's own sampler, named after it as it was called when first drawn.</summary>
        public static ProfilingSampler TryGetOrAddCameraSampler(Camera camera)
        {
            if (!s_HashSamplerCache.TryGetValue(camera.InstanceId, out ProfilingSampler? sampler))
            {
                // For a camera called "Main" this gives "Simple2DRP.RenderSingleCamera: Main". A
                // later change of name isn't picked up, because the id finds the stored sampler.
                sampler = new ProfilingSampler($"{nameof(Simple2DRP)}.{nameof(RenderSingleCamera)}: {camera.Name}");
                s_HashSamplerCache.Add(camera.InstanceId, sampler);
            }

            return sampler;
        }
    }
}
