/*
 * Resolves the shader's property names to ids once, when the type is initialised;
 * AnimationState.Apply and SkeletonGpu.UpdateFlipX use them to fill property blocks.
 */
using Engine.Graphics;

namespace Skeleton.Gpu;

/// <summary>The skeleton shader's keywords, and what it reads of each skeleton.</summary>
public static class SkeletonShader
{
    public const string VertexAnim = "_ANIM_VERTEXT";
    public const string BoneAnim = "_ANIM_BONE";
    public const string VertexColorAnim = "_VERTEX_COLOR_ANIM";
    public const string UVAnim = "_UV_ANIM";
    public const string Blend = "_BLEND";

    internal static readonly int FrameIndex = ShaderProperty.ToId("FrameIndex");
    /// <summary>
    /// Without a cross-fade, AnimationState.Apply sends -1 here and 1 as TransitionProgress.
    /// </summary>
    internal static readonly int PreAnimIndex = ShaderProperty.ToId("PreAnimIndex");
    internal static readonly int TransitionProgress = ShaderProperty.ToId("TransitionProgress");
    internal static readonly int FlipX = ShaderProperty.ToId("FlipX");
}
