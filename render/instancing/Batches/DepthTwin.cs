using Engine.Graphics;

namespace Skeleton.Gpu;

/// <summary>A skeleton material, and the one that draws only the depth of the same poses.</summary>
internal readonly record struct DepthTwin(Material Origin, Material DepthOnly)
{
    private static readonly int[] s_Textures =
        [Material.MainTexture, SkeletonGpuData.ANIM_TEX, SkeletonGpuData.UV_TEX, SkeletonGpuData.VERTEX_COLOR_TEX];

    private static readonly string[] s_Keywords =
        [SkeletonShader.VertexAnim, SkeletonShader.BoneAnim, SkeletonShader.VertexColorAnim, SkeletonShader.UVAnim, SkeletonShader.Blend];

    /// <summary>Takes over the origin's textures and keywords, which a reload or a release of the baked data changes.</summary>
    public void Follow()
    {
        foreach (int id in s_Textures)
        {
            DepthOnly.SetTexture(id, Origin.GetTexture(id));
        }

        foreach (string keyword in s_Keywords)
        {
            DepthOnly.DisableKeyword(keyword);
            if (Origin.IsKeywordEnabled(keyword))
            {
                DepthOnly.EnableKeyword(keyword);
            }
        }
    }
}
