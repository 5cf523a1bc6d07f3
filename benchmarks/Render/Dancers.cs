using System.Numerics;
using Engine;
using Engine.Rendering;
using Engine.Skeletons;
using Render.Pipeline;
using Render.Tests.Instancing;
using Skeleton.Gpu;

namespace Benchmarks.Render;

/// <summary>A world of walking skeletons in 10 kinds, each with 10 bones and 34 vertices.</summary>
internal sealed class Dancers : IDisposable
{
    private const int Kinds = 10;

    private readonly Dancer m_Files = new();

    public GameLoop Loop { get; } = new();

    /// <summary>Baked ones, with a camera that sees them.</summary>
    public SceneObject[] AddBatched(int count)
    {
        AppFacts.ScreenSize = new Vector2(540, 960);
        GraphicsSettings.PipelineAsset = Resources.Load<Simple2DRPAsset>(nameof(Simple2DRPAsset));
        new SceneObject("camera", typeof(Camera), typeof(Simple2DCameraAdditionalData)).Transform.Position = new Vector3(0, 0, -10);
        Task ready = SkeletonBatchRenderer.Instance.Initilize();
        Loop.RunUntil(() => ready.IsCompleted);
        SkeletonGpuDataAsset[] kinds = [.. Enumerable.Range(0, Kinds).Select(Bake)];
        return Add<SkeletonGpu>(count, (skeleton, i) =>
        {
            (skeleton.dataAsset, skeleton.loop) = (kinds[i % Kinds], true);
            skeleton.renderingMode = SkeletonGpu.RenderingMode.BatchInstancing;
            skeleton.animationName = "walk";
            skeleton.UpdateAnimation(i * 0.013f);
        });
    }

    /// <summary>Posed on the processor, without a camera: their culling and sorting isn't even counted.</summary>
    public void AddPosed(int count)
    {
        SkeletonData? data = Resources.Load<SkeletonData>("dancer");
        Add<SkeletonAnimation>(count, (skeleton, _) =>
        {
            skeleton.Data = data;
            skeleton.Play("walk");
        });
    }

    public void RunFrame() => Loop.RunFrame(1 / 60f);

    public void Dispose()
    {
        Loop.Dispose();
        m_Files.Dispose();
        GraphicsSettings.PipelineAsset = null;
    }

    private SkeletonGpuDataAsset Bake(int kind)
    {
        m_Files.Bake("--output", Path.Combine(m_Files.Folder, $"kind{kind}"), "--texture", "art/picture");
        return Resources.Load<SkeletonGpuDataAsset>($"kind{kind}/dancer.baked")!;
    }

    private SceneObject[] Add<T>(int count, Action<T, int> start)
        where T : Component
    {
        var owners = new SceneObject[count];
        for (int i = 0; i < count; i++)
        {
            owners[i] = new SceneObject("dancer");
            owners[i].Transform.Position = new Vector3((i % 100 * 0.05f) - 2.5f, (i / 100 * 0.1f) - 5, 0);
            start(owners[i].AddComponent<T>(), i);
        }

        RunFrame();
        RunFrame();
        return owners;
    }
}
