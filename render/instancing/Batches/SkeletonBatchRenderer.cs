using Engine;
using Engine.Assets;
using Engine.Graphics;
using Skeleton.Gpu;

/// <summary>
/// Draws all skeletons in the batch mode, in as few draws as their meshes, materials and priorities allow, for the cameras
/// that see layer 5. Await <see cref="Initilize"/> before enabling any: earlier ones are ignored.
/// </summary>
[ExecutionOrder(10000)]
public sealed partial class SkeletonBatchRenderer : Component
{
    public const int kMaxBatchCount = 200;

    private static readonly Lock _lock = new();
    private static SkeletonBatchRenderer? s_instance;
    private static Shader? s_depthShader;

    /// <summary>Where the catalogs have the shader that draws the skeletons' depth.</summary>
    [Stored]
    public string depthShaderAddress = "shaders/SkeletonDepthOnly";

    private readonly HashSet<SkeletonGpu> allSkeletons = [];
    private readonly Dictionary<int, DepthTwin> m_DepthOnlyMaterials = [];
    private AssetOperation<Shader>? m_ShaderResHandler;
    private Task? m_Initialization;
    private bool m_Initialized;

    /// <summary>The one in the world, or else a new one that outlives changes of scene.</summary>
    public static SkeletonBatchRenderer Instance
    {
        get
        {
            lock (_lock)
            {
                return s_instance = Existing ?? GameLoop.Main.World.FindAll<SkeletonBatchRenderer>().FirstOrDefault() ?? Create();
            }
        }
    }

    /// <summary>The instance, without creating one: skeletons also unregister while the world is being destroyed.</summary>
    internal static SkeletonBatchRenderer? Existing => s_instance.IsAlive() ? s_instance : null;

    internal IEnumerable<Material> DepthOnlyMaterials => m_DepthOnlyMaterials.Values.Select(twin => twin.DepthOnly);

    /// <summary>
    /// Loads the depth-only shader; overlapping calls share one load. If it fails, so does the task, and a later call tries again.
    /// </summary>
    public Task Initilize() => m_Initialization is { IsFaulted: false, IsCanceled: false } ? m_Initialization : m_Initialization = Load();

    public void AddInstance(SkeletonGpu? skeleton)
    {
        if (m_Initialized && skeleton.IsAlive())
        {
            allSkeletons.Add(skeleton);
        }
    }

    public void RemoveInstance(SkeletonGpu skeleton) => allSkeletons.Remove(skeleton);

    /// <summary>Destroys its object. The next instance must be initialised, and skeletons must register with it, anew.</summary>
    public void Dispose() => Owner.Destroy();

    protected override void OnFrame()
    {
        if (m_Initialized)
        {
            CaculateBatches();
            RefreshDepthMaterials();
            Render();
        }
    }

    protected override void OnDestroy()
    {
        foreach (Material material in DepthOnlyMaterials)
        {
            material.Destroy();
        }

        m_DepthOnlyMaterials.Clear();
        ReleaseShader();
        ReturnGroups();
        allSkeletons.Clear();
        m_Initialized = false;
        m_Initialization = null;
        if (s_instance == this)
        {
            s_instance = null;
        }
    }

    private static SkeletonBatchRenderer Create()
    {
        var owner = new SceneObject("(singleton) " + nameof(SkeletonBatchRenderer));
        owner.KeepOnSceneChange();
        return owner.AddComponent<SkeletonBatchRenderer>();
    }

    private async Task Load()
    {
        ObjectDisposedException.ThrowIf(IsDestroyed, this);
        AssetOperation<Shader> load = m_ShaderResHandler = AssetCatalogs.Load<Shader>(depthShaderAddress);
        await load;
        ObjectDisposedException.ThrowIf(IsDestroyed, this);
        if (load.Result is not { } shader)
        {
            Exception? fault = load.Fault;
            ReleaseShader();
            throw new InvalidOperationException($"The depth-only shader \"{depthShaderAddress}\" can't be loaded: {fault?.Message}", fault);
        }

        s_depthShader = shader;
        m_Initialized = true;
    }

    private void ReleaseShader()
    {
        m_ShaderResHandler?.Release();
        m_ShaderResHandler = null;
    }

    private Material GetOrCreateDepthMaterial(Material originMat)
    {
        if (!m_DepthOnlyMaterials.TryGetValue(originMat.InstanceId, out DepthTwin twin))
        {
            var depthOnly = new Material(s_depthShader!) { Name = $"{depthShaderAddress}_{originMat.Name}", IsInstanced = true };
            m_DepthOnlyMaterials.Add(originMat.InstanceId, twin = new DepthTwin(originMat, depthOnly));
        }

        return twin.DepthOnly;
    }

    private void RefreshDepthMaterials()
    {
        foreach ((int key, DepthTwin twin) in m_DepthOnlyMaterials)
        {
            if (twin.Origin.IsAlive())
            {
                twin.Follow();
            }
            else
            {
                twin.DepthOnly.Destroy();
                m_DepthOnlyMaterials.Remove(key);
            }
        }
    }
}
