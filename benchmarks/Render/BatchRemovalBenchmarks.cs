using BenchmarkDotNet.Attributes;
using Engine;

namespace Benchmarks.Render;

/// <summary>Destroys all baked skeletons of a world, in no order: the time must grow as their number does.</summary>
public class BatchRemovalBenchmarks
{
    private Dancers m_Dancers = null!;
    private SceneObject[] m_Owners = [];

    [Params(10_000, 40_000, 160_000)]
    public int Count { get; set; }

    [IterationSetup]
    public void SetUp()
    {
        m_Dancers = new Dancers();
        m_Owners = m_Dancers.AddBatched(Count);
        new Random(1).Shuffle(m_Owners);
    }

    [Benchmark]
    public void RemoveAll()
    {
        Array.ForEach(m_Owners, owner => owner.Destroy());
        m_Dancers.RunFrame();
    }

    [IterationCleanup]
    public void CleanUp() => m_Dancers.Dispose();
}
