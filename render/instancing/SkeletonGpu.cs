using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using Engine;
using Engine.Assets;
using Engine.Graphics;
using Engine.Rendering;

namespace Skeleton.Gpu;

/// <summary>
/// Plays a baked skeleton: only a clock runs here, and the shader looks the pose up. Without data, with damaged data, or
/// after its asset is gone, it does nothing and answers defaults.
/// </summary>
[Requires(typeof(MeshRenderer))]
[Requires(typeof(MeshFilter))]
public class SkeletonGpu : Component
{
    [Stored]
    public SkeletonGpuDataAsset? dataAsset;

    public SkeletonGpuData? skeletonGpuData;

    /// <summary>Whether animations that are set by name loop.</summary>
    [Stored]
    public bool loop;

    [Stored]
    public float timeScale = 1;

    /// <summary>Whether it goes on when the game's time is slowed or stopped.</summary>
    [Stored]
    public bool unscaledTime;

    [Stored]
    public RenderingMode renderingMode;

    /// <summary>Whether its batch draws depth first, so that nearer skeletons cover farther ones in whatever order they come.</summary>
    [Stored]
    public bool forceRenderDepth;

    public bool valid;

    [Stored]
    private string? m_animationName;

    [Stored]
    private bool m_flipX;

    private Material? m_mateiral;
    private PropertyBlock? m_matBlock;
    private AnimationState? m_animationSate;
    private MeshRenderer? m_meshRenderer;
    private MeshFilter? m_meshFilter;
    private bool acitve;
    private bool m_IsBatched;
    private (ByteAsset? Bytes, Material? Material)? m_FailedSource;

    public enum RenderingMode
    {
        /// <summary>By its own mesh renderer.</summary>
        Instancing,

        /// <summary>By the <see cref="SkeletonBatchRenderer"/>, which must be initialised before the skeleton is enabled.</summary>
        BatchInstancing,
    }

    /// <summary>The name that the last initialisation started from.</summary>
    public string? startingAnimation { get; set; }

    public bool startingLoop { get; set; }

    /// <summary>None until an initialisation has succeeded; each makes a new one.</summary>
    public AnimationState? animationSate => m_animationSate;

    /// <summary>Setting the name that is playing doesn't start it again; an empty one stops all.</summary>
    public string? animationName
    {
        get => CanPlay ? m_animationSate.currentEntry?.animation?.name : m_animationName;
        set
        {
            InitializeIfPossible();
            if (value != m_animationName || m_animationSate?.currentEntry?.animation?.name != value)
            {
                m_animationName = value;
                PlayNamedAnimation();
            }
        }
    }

    public bool flipX
    {
        get => m_flipX;
        set
        {
            InitializeIfPossible();
            if (m_flipX != value)
            {
                m_flipX = value;
                UpdateFlipX();
            }
        }
    }

    public MeshRenderer? meshRenderer => Cached(ref m_meshRenderer);

    public MeshFilter? meshFilter => Cached(ref m_meshFilter);

    public Material? material => m_mateiral ??= meshRenderer?.SharedMaterial;

    /// <summary>The renderer's priority: higher ones are drawn over lower ones.</summary>
    public int sortingOrder
    {
        get => meshRenderer?.Priority ?? 0;
        set => meshRenderer?.Priority = value;
    }

    internal float FlipSign => m_flipX ? -1 : 1;

    [MemberNotNullWhen(true, nameof(skeletonGpuData), nameof(m_animationSate))]
    private bool CanPlay => valid && skeletonGpuData is { IsDisposed: false } && m_animationSate != null;

    /// <summary>What decides whether the asset can be parsed.</summary>
    private (ByteAsset? Bytes, Material? Material) Source => (dataAsset?.animationDataAsset, dataAsset?.sharedMaterial);

    /// <summary>Sets the skeleton up from its asset.</summary>
    /// <param name="overwrite">Even if it is valid already: after a change of the asset or the mode.</param>
    /// <exception cref="InvalidDataException">The asset's bytes are cut short or damaged.</exception>
    public void Initialize(bool overwrite)
    {
        if (!overwrite && CanPlay)
        {
            return;
        }

        Invalidate();
        if (IsDestroyed || dataAsset == null || Parse(dataAsset) is not { } data)
        {
            return;
        }

        skeletonGpuData = data;
        m_mateiral = null;
        m_matBlock = new PropertyBlock();
        m_meshRenderer = GetComponent<MeshRenderer>();
        m_meshFilter = GetComponent<MeshFilter>();
        m_meshFilter?.SharedMesh = data.sharedMesh;
        m_meshRenderer?.SharedMaterial = data.sharedMaterial;
        startingLoop = loop;
        m_animationSate = new AnimationState(data) { defaultMixDuration = dataAsset.mixDuration };
        valid = true;
        if (!string.IsNullOrEmpty(m_animationName))
        {
            startingAnimation = m_animationName;
            PlayNamedAnimation();
        }

        UpdateFlipX();
        if (renderingMode == RenderingMode.BatchInstancing)
        {
            m_IsBatched = true;
            m_meshRenderer?.Enabled = false;
            if (acitve)
            {
                SkeletonBatchRenderer.Instance.AddInstance(this);
            }
        }
        else if (m_IsBatched)
        {
            // Only when leaving batch mode: a renderer that the game itself disabled stays disabled.
            m_IsBatched = false;
            m_meshRenderer?.Enabled = true;
            SkeletonBatchRenderer.Existing?.RemoveInstance(this);
        }
    }

    public void Update(float deltaTime)
    {
        UpdateAnimation(deltaTime * timeScale);
        ApplyAnimation();
    }

    /// <summary>Advances the clock without the skeleton's time scale, and shows nothing yet.</summary>
    public void UpdateAnimation(float deltaTime)
    {
        if (CanPlay)
        {
            m_animationSate.Update(deltaTime);
        }
    }

    public void ApplyAnimation()
    {
        if (CanPlay)
        {
            m_animationSate.Apply(this);
        }
    }

    public void UpdateFlipX()
    {
        if (renderingMode == RenderingMode.Instancing && m_matBlock != null)
        {
            GetPropertyBlock(m_matBlock);
            m_matBlock.SetFloat(SkeletonShader.FlipX, FlipSign);
            SetPropertyBlock(m_matBlock);
        }
    }

    /// <summary>Counted over the frames of all animations.</summary>
    public int GetCurrentFrame() => CanPlay && m_animationSate.currentEntry is { } entry ? (int)entry.curFrame : 0;

    /// <summary>Where a bone is in the world. Only "attack" is baked; any other gives the zero matrix.</summary>
    public Matrix4x4 GetBoneTransform(string boneName) =>
        CanPlay ? skeletonGpuData.GetBoneLocalTransform(boneName, GetCurrentFrame(), m_flipX) * Transform.LocalToWorld : default;

    public Vector3 GetBoneWorldPos(string boneName) => GetBoneTransform(boneName).Translation;

    /// <summary>In degrees.</summary>
    public float GetBoneWorldRot(string boneName)
    {
        Matrix4x4 bone = GetBoneTransform(boneName);
        return float.RadiansToDegrees(MathF.Atan2(bone.M12, bone.M11));
    }

    public Vector3 GetBoneWorldScale(string boneName)
    {
        Matrix4x4 bone = GetBoneTransform(boneName);
        return new Vector3(float.Hypot(bone.M11, bone.M12), float.Hypot(bone.M21, bone.M22), 1);
    }

    internal void GetPropertyBlock(PropertyBlock block) => m_meshRenderer?.GetProperties(block);

    internal void SetPropertyBlock(PropertyBlock block) => m_meshRenderer?.SetProperties(block);

    protected override void OnCreate() => InitializeIfPossible();

    protected override void OnEnable()
    {
        acitve = true;
        if (renderingMode == RenderingMode.BatchInstancing)
        {
            SkeletonBatchRenderer.Instance.AddInstance(this);
        }
    }

    protected override void OnFrame()
    {
        if (CanPlay)
        {
            Update(unscaledTime ? Time.UnscaledDelta : Time.Delta);
        }
        else
        {
            Invalidate();
        }
    }

    protected override void OnDisable()
    {
        acitve = false;
        SkeletonBatchRenderer.Existing?.RemoveInstance(this);
    }

    // Properties initialise on demand, but never throw: a damaged asset is logged once and not parsed again.
    private void InitializeIfPossible()
    {
        if (m_FailedSource == Source)
        {
            return;
        }

        try
        {
            Initialize(overwrite: false);
        }
        catch (InvalidDataException e)
        {
            EngineConsole.Exception(e);
        }
    }

    private SkeletonGpuData? Parse(SkeletonGpuDataAsset asset)
    {
        // Stays set if parsing throws.
        m_FailedSource = Source;
        SkeletonGpuData? data = asset.GetSkeletonGpuData();
        m_FailedSource = null;
        return data;
    }

    private T? Cached<T>(ref T? component)
        where T : Component
    {
        if (component == null)
        {
            InitializeIfPossible();
        }

        return component;
    }

    private void PlayNamedAnimation()
    {
        if (!CanPlay)
        {
            return;
        }

        if (string.IsNullOrEmpty(m_animationName))
        {
            m_animationSate.ClearTrack();
        }
        else
        {
            m_animationSate.SetAnimation(m_animationName, loop);

            // It may be drawn before its next step.
            ApplyAnimation();
        }
    }

    // The mesh and the material may outlive the textures, and would be drawn as a heap of triangles.
    private void Invalidate()
    {
        if (valid)
        {
            valid = false;
            m_animationSate?.ClearTrack();
            m_meshFilter?.SharedMesh = null;
        }
    }
}
