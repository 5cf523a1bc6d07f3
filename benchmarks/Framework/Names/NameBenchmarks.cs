/*
 * Generates one name per call, of the kind the benchmark asks for. All draw on one counter that
 * rises before each use, so each call works from a new seed; the baseline makes a Random from such
 * a seed and draws once.
 */
using BenchmarkDotNet.Attributes;
using zorv.utils;
using NameType = zorv.utils.ChineseNameGenerator.NameType;

namespace Benchmarks.Framework.Names;

/// <summary>A name of each kind, beside what seeding the runtime's own generator costs.</summary>
[MemoryDiagnoser]
public class NameBenchmarks
{
    private int seed;

    [Benchmark(Baseline = true)]
    public int SeededDraw() => new Random(++seed).Next(100);

    [Benchmark]
    public string Tradition() => Generate(NameType.NT_Tradition);

    [Benchmark]
    public string Interest() => Generate(NameType.NT_Interest);

    [Benchmark]
    public string Quildor() => Generate(NameType.NT_Quildor);

    [Benchmark]
    public string Club() => Generate(NameType.NT_ClubName);

    [Benchmark]
    public string Player() => Generate(NameType.NT_SimilarRealPlayer);

    private string Generate(NameType type) => ChineseNameGenerator.GenerateRandomNameBySeed(++seed, eType: type);
}
