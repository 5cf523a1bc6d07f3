using BenchmarkDotNet.Attributes;
using Engine;
using Engine.Rendering;

namespace Benchmarks.Render;

/// <summary>Hiding and destroying all sprites in no order: the time grows with their number, once they outgrow the cache.</summary>
public class RemovalBenchmarks
{
    private GameLoop m_Loop = null!;
    private SceneObject[] m_Sprites = [];

    [Params(10_000, 40_000, 160_000)]
    public int Sprites { get; set; }

    [IterationSetup]
    public void SetUp()
    {
        m_Loop = new GameLoop();
        var group = new SceneObject("group");
        m_Sprites = new SceneObject[Sprites];
        for (int i = 0; i < Sprites; i++)
        {
            m_Sprites[i] = new SceneObject("sprite", typeof(SpriteRenderer));
            m_Sprites[i].Transform.SetParent(i % 2 == 0 ? group.Transform : null);
        }

        new Random(1).Shuffle(m_Sprites);
    }

    [Benchmark]
    public void Hide() => Array.ForEach(m_Sprites, static sprite => sprite.SetActive(false));

    [Benchmark]
    public void Destroy() => Array.ForEach(m_Sprites, static sprite => sprite.DestroyNow());

    [IterationCleanup]
    public void CleanUp() => m_Loop.Dispose();
}
