/*
 * Lists smoothing choices with explicit numbers, so that stored values keep their meaning if the
 * order changes, and attaches a readable label to each.
 */
using System.ComponentModel;

namespace Render.Pipeline;

/// <summary>Stored with a camera; the pipeline smooths nothing.</summary>
public enum AntialiasingMode
{
    [Description("No Anti-aliasing")]
    None = 0,

    [Description("Fast Approximate Anti-aliasing (FXAA)")]
    FastApproximateAntialiasing = 1,

    [Description("Subpixel Morphological Anti-aliasing (SMAA)")]
    SubpixelMorphologicalAntiAliasing = 2,

    [Description("Temporal Anti-aliasing (TAA)")]
    TemporalAntiAliasing = 3,
}
