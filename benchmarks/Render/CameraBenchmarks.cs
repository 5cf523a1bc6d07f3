using BenchmarkDotNet.Attributes;
using Engine.Desktop;
using Engine.Graphics;
using Engine.Tests.Graphics;

namespace Benchmarks.Render;

/// <summary>
/// A frame of 5 cameras over 2,000 renderers in 50 materials. "Recorded" is our own work without a device; "Drawn" adds
/// that of the OpenGL driver, which is mostly a software renderer's where there is no screen. Run it with --inProcess.
/// </summary>
[MemoryDiagnoser]
public class CameraBenchmarks
{
    private DesktopWindow? m_Window;
    private Crowd m_Crowd = null!;

    [GlobalSetup(Target = nameof(Recorded))]
    public void SetUpRecorded() => m_Crowd = new Crowd(null);

    [GlobalSetup(Target = nameof(Drawn))]
    public void SetUpDrawn()
    {
        m_Window = VirtualScreen.OpenWindow(540, 960);
        m_Crowd = new Crowd(m_Window.Graphics);
    }

    [Benchmark(Baseline = true)]
    public void Recorded() => m_Crowd.RunFrame();

    [Benchmark]
    public void Drawn()
    {
        m_Crowd.RunFrame();
        m_Window!.Graphics.EndFrame();
    }

    [GlobalCleanup]
    public void CleanUp()
    {
        if (m_Window is { } window)
        {
            DeviceCounters before = window.Graphics.Counters;
            Drawn();
            DeviceCounters after = window.Graphics.Counters;
            Console.WriteLine($"// One frame: {after.Draws - before.Draws} draws of {after.Instances - before.Instances} things, "
                + $"{after.StateChanges - before.StateChanges} state changes, "
                + $"{after.UploadedBytes - before.UploadedBytes} bytes uploaded.");
        }

        m_Crowd.Dispose();
        m_Window?.Dispose();
    }
}
