using System.Numerics;
using Engine;
using Engine.Graphics;

namespace Skeleton.Gpu;

/// <summary>What an asset's baked bytes hold, shared by all its skeletons. Its textures are bound into the asset's material.</summary>
public sealed class SkeletonGpuData
{
    internal static readonly int ANIM_TEX = ShaderProperty.ToId("_AnimTex");
    internal static readonly int VERTEX_COLOR_TEX = ShaderProperty.ToId("_VertColorTex");
    internal static readonly int UV_TEX = ShaderProperty.ToId("_UVTex");

    /// <summary>In the order of the bytes; none once the data is released.</summary>
    public Animation[]? animations;

    private bool m_Disposed;

    /// <exception cref="InvalidDataException">The bytes are cut short or damaged, or the asset lacks them or its material.</exception>
    public SkeletonGpuData(SkeletonGpuDataAsset dataAsset)
    {
        name = dataAsset.Name;
        try
        {
            InitAnimationData(dataAsset.animationDataAsset?.Bytes ?? throw new InvalidDataException("It has no baked bytes."));
            sharedMaterial = dataAsset.sharedMaterial;
            sharedMesh = dataAsset.sharedMesh;
            bonesData = dataAsset.bonesData;
            Bind(sharedMaterial ?? throw new InvalidDataException("It has no material."));
        }
        catch (Exception e)
        {
            DisposeOwnedResources();
            throw new InvalidDataException($"The baked skeleton \"{name}\" can't be read. {e.Message}", e);
        }
    }

    public string name { get; }

    /// <summary>The pose in every frame: of each vertex or of each bone, as the material's keywords say.</summary>
    public Texture2D? vertextAnimTexture { get; private set; }

    public Texture2D? vertexColorTexture { get; private set; }

    public bool hasVertexColorAnim { get; private set; }

    public Texture2D? uvTexture { get; private set; }

    public bool hasUVAnim { get; private set; }

    public Material? sharedMaterial { get; private set; }

    public Mesh? sharedMesh { get; private set; }

    /// <summary>One for each frame, in the skeleton's own space.</summary>
    public Matrix4x4[]? attackBoneMatrices { get; private set; }

    public bool hasAttackBone { get; private set; }

    public BoneData[]? bonesData { get; private set; }

    internal bool IsDisposed => m_Disposed;

    /// <summary>The first of that name; none, and an error in the log, when there is no such animation.</summary>
    public Animation? FindAnimation(string name)
    {
        foreach (Animation animation in animations ?? [])
        {
            if (animation.name == name)
            {
                return animation;
            }
        }

        EngineConsole.Error("Can not find animation info with name:" + name);
        return null;
    }

    public int GetBoneCount() => bonesData?.Length ?? 0;

    /// <summary>An empty record when there is no such bone.</summary>
    public BoneData GetBone(string boneName) => Array.Find(bonesData ?? [], bone => bone.name == boneName);

    public float GetBoneLength(int boneIndex) => (uint)boneIndex < GetBoneCount() ? bonesData![boneIndex].length : 0;

    /// <summary>Only the bone "attack" is baked; any other gives the zero matrix and an error in the log.</summary>
    public Matrix4x4 GetBoneLocalTransform(string boneName, int frame, bool flipX = false)
    {
        if (hasAttackBone && boneName == "attack")
        {
            return GetAttackBoneLocalTransform(frame, flipX);
        }

        EngineConsole.Error("Only attack bone is available, requested: " + boneName);
        return default;
    }

    /// <summary>Whatever the index: the first bone at rest for frame 0, and the attack bone for any other.</summary>
    public Matrix4x4 GetBoneLocalTransform(int boneIndex, int frame = 0, bool flipX = false)
    {
        if (!hasAttackBone)
        {
            return default;
        }

        return frame != 0 ? GetAttackBoneLocalTransform(frame, flipX) : bonesData is [var first, ..] ? first.bindPose : default;
    }

    /// <summary>In the skeleton's own space.</summary>
    public Vector3 GetBoneWorldPos(string boneName, int frame) => GetBoneLocalTransform(boneName, frame).Translation;

    internal void DisposeOwnedResources()
    {
        if (m_Disposed)
        {
            return;
        }

        m_Disposed = true;
        ClearOwnedTextureBinding(ANIM_TEX, vertextAnimTexture);
        ClearOwnedTextureBinding(VERTEX_COLOR_TEX, vertexColorTexture);
        ClearOwnedTextureBinding(UV_TEX, uvTexture);
        DestroyOwnedTexture(vertextAnimTexture);
        DestroyOwnedTexture(vertexColorTexture);
        DestroyOwnedTexture(uvTexture);
        vertextAnimTexture = vertexColorTexture = uvTexture = null;
        sharedMaterial = null;
        sharedMesh = null;
        animations = null;
        attackBoneMatrices = null;
        bonesData = null;
    }

    private static void DestroyOwnedTexture(Texture? texture)
    {
        if (texture != null)
        {
            GameLoop.DestroyLater(texture);
        }
    }

    private void InitAnimationData(byte[] buffer)
    {
        using var reader = new BakedReader(buffer);
        animations = reader.ReadAnimations();
        BakedReader.TextureBlock poses = reader.ReadTexture(TextureFormat.RgbaHalf);
        if (reader.ReadBoolean())
        {
            ReadAttackBone(reader, animations.Sum(animation => (long)animation.frameCount));
        }

        hasVertexColorAnim = reader.ReadBoolean();
        BakedReader.TextureBlock? colors = hasVertexColorAnim ? reader.ReadTexture(TextureFormat.Astc4x4) : null;
        hasUVAnim = reader.ReadBoolean();
        BakedReader.TextureBlock? uvs = hasUVAnim ? reader.ReadTexture(TextureFormat.RgbaHalf) : null;

        // Textures are made last, so that a parse error leaves none to clean up.
        vertextAnimTexture = poses.ToTexture();
        vertexColorTexture = colors?.ToTexture();
        uvTexture = uvs?.ToTexture();
    }

    private void ReadAttackBone(BakedReader reader, long totalFrames)
    {
        int count = reader.ReadInt32();
        hasAttackBone = count >= 1 && count <= totalFrames;
        if (hasAttackBone)
        {
            attackBoneMatrices = reader.ReadMatrices(count);
        }
        else
        {
            EngineConsole.Error(
                $"[SkeletonGpuData] {name} Invalid totalFrameCount={count}, expected max={totalFrames}. The asset may need re-baking.");
        }
    }

    private void Bind(Material material)
    {
        material.SetTexture(ANIM_TEX, vertextAnimTexture);
        material.IsInstanced = true;
        BindOptional(VERTEX_COLOR_TEX, vertexColorTexture, SkeletonShader.VertexColorAnim);
        BindOptional(UV_TEX, uvTexture, SkeletonShader.UVAnim);

        void BindOptional(int propertyId, Texture? texture, string keyword)
        {
            material.DisableKeyword(keyword);
            if (texture != null)
            {
                material.SetTexture(propertyId, texture);
                material.EnableKeyword(keyword);
            }
        }
    }

    private Matrix4x4 GetAttackBoneLocalTransform(int frame, bool flipX)
    {
        if (attackBoneMatrices == null || (uint)frame >= attackBoneMatrices.Length)
        {
            return default;
        }

        Matrix4x4 matrix = attackBoneMatrices[frame];
        return flipX ? matrix with { M41 = -matrix.M41 } : matrix;
    }

    // After a reload the slot belongs to newer data.
    private void ClearOwnedTextureBinding(int propertyId, Texture? texture)
    {
        if (texture != null && sharedMaterial.IsAlive() && sharedMaterial.GetTexture(propertyId) == texture)
        {
            sharedMaterial.SetTexture(propertyId, null);
        }
    }
}
