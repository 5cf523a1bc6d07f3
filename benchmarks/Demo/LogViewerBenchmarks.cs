using System.Numerics;
using BenchmarkDotNet.Attributes;
using Demo;
using Engine;
using Engine.Java;
using Engine.Ui;
using PublisherSdk.Desktop;
using SkiaSharp;

namespace Benchmarks.Demo;

/// <summary>A whole painted frame of the test screen whose log view is shown and full. Every line is a new one.</summary>
[MemoryDiagnoser]
public class LogViewerBenchmarks
{
    private readonly SKSurface m_Target = SKSurface.Create(new SKImageInfo(540, 960, SKColorType.Bgra8888, SKAlphaType.Premul));
    private readonly TextWriter m_Terminal = Console.Out;
    private GameLoop m_Loop = null!;
    private long m_Line;

    [GlobalSetup]
    public void Build()
    {
        JavaClasses.Register("com.qxplugin.engine.QXEngineHelper", typeof(QXEngineHelper));
        AppFacts.ScreenSize = new Vector2(540, 960);
        m_Loop = new GameLoop();
        Task loading = m_Loop.World.LoadScene("QXUnionSDKEngineDemo");
        m_Loop.RunUntil(() => loading.IsCompleted);
        loading.GetAwaiter().GetResult();
        m_Loop.World.FindAll<ScreenLoger>().Single().showOrHide();
        RunFrame(1000);
    }

    [GlobalCleanup]
    public void End() => m_Loop.Dispose();

    [Benchmark(Baseline = true)]
    public void OneLine() => RunFrame(1);

    [Benchmark]
    public void ThousandLines() => RunFrame(1000);

    private void RunFrame(int lines)
    {
        // What a terminal takes for the lines isn't the viewer's cost.
        Console.SetOut(TextWriter.Null);
        for (int i = 0; i < lines; i++)
        {
            EngineConsole.Info($"request:{m_Line++}, result:0, Data:{{\"adUnitId\":\"adunit-sample\"}}");
        }

        m_Loop.RunFrame(1 / 60f);
        m_Loop.Ui.Paint(m_Target.Canvas);
        Console.SetOut(m_Terminal);
    }
}
