using BenchmarkDotNet.Attributes;
using Engine;
using Engine.Graphics;
using Engine.Skeletons;
using Skeleton.Gpu;

namespace Benchmarks.Render;

/// <summary>The mesh step of one skeleton with 2,000 vertices in 20 slots, each vertex on two of its 40 bones.</summary>
[MemoryDiagnoser]
public class SkinBenchmarks
{
    private const int Limbs = 20;

    private GameLoop m_Loop = null!;
    private SkeletonAnimation m_Posed = null!;
    private SkeletonAnimation m_Skinned = null!;

    [GlobalSetup]
    public void SetUp()
    {
        var data = SkeletonData.Parse($$"""
            {
              "pages": [{ "material": "", "size": [64, 64], "regions": { "limb": [0, 0, 64, 64] } }],
              "bones": [{{Join(Limbs, i => $$"""{ "name": "upper{{i}}" }, { "name": "lower{{i}}", "parent": "upper{{i}}" }""")}}],
              "slots": [{{Join(Limbs, Limb)}}]
            }
            """, "limbs");
        data.Pages[0].Material = new Material(Resources.Load<Shader>("shaders/SkeletonSkin")!);
        m_Loop = new GameLoop();
        m_Posed = new SceneObject("posed").AddComponent<SkeletonAnimation>();
        m_Skinned = new SceneObject("skinned").AddComponent<SkeletonAnimationGPUSkin>();
        m_Posed.Data = m_Skinned.Data = data;
    }

    [Benchmark(Baseline = true)]
    public void OnTheProcessor() => m_Posed.LateUpdateMesh();

    [Benchmark]
    public void ForTheShader() => m_Skinned.LateUpdateMesh();

    [GlobalCleanup]
    public void CleanUp() => m_Loop.Dispose();

    private static string Limb(int i) => $$"""
        { "name": "{{i}}", "bone": "upper{{i}}", "attachments": { "limb": {
          "grid": [9, 9], "weights": [{{Join(10, row => $$"""{ "upper{{i}}": {{10 - row}}, "lower{{i}}": {{1 + row}} }""")}}] } } }
        """;

    private static string Join(int count, Func<int, string> item) => string.Join(',', Enumerable.Range(0, count).Select(item));
}
