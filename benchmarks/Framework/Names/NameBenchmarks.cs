using BenchmarkDotNet.Attributes;
using zorv.utils;

namespace Benchmarks.Framework.Names;

/// <summary>A name of each kind, beside the seeding of a generator that each name needs.</summary>
[MemoryDiagnoser]
public class NameBenchmarks
{
    private int seed;

    [Benchmark(Baseline = true)]
    public int SeedOnly() => new Random(++seed).Next(100);

    [Benchmark]
    [Arguments(ChineseNameGenerator.NameType.NT_Tradition)]
    [Arguments(ChineseNameGenerator.NameType.NT_Interest)]
    [Arguments(ChineseNameGenerator.NameType.NT_Quildor)]
    [Arguments(ChineseNameGenerator.NameType.NT_ClubName)]
    [Arguments(ChineseNameGenerator.NameType.NT_SimilarRealPlayer)]
    public string Name(ChineseNameGenerator.NameType type) =>
        ChineseNameGenerator.GenerateRandomNameBySeed(++seed, eType: type);
}
