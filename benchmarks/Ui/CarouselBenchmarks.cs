using System.Numerics;
using BenchmarkDotNet.Attributes;
using CustomUi;
using Engine;
using Engine.Input;
using Engine.Ui;

namespace Benchmarks.Ui;

/// <summary>A frame of dragging a carousel, up to the list of what to paint: the row's length must not matter.</summary>
[MemoryDiagnoser]
public class CarouselBenchmarks
{
    private const string Scene = """
        { "objects": [ { "name": "Carousel", "components": [
            { "type": "Canvas" }, { "type": "CustomNoneGraphic" },
            { "type": "CenteredSnapScrollList", "m_Viewport": ".", "m_ItemTemplate": "./Card" } ],
          "children": [ { "name": "Card", "components": [ { "type": "CustomImage" } ],
            "children": [ { "name": "Picture", "components": [ { "type": "CustomImage" } ] } ] } ] } ] }
        """;

    private GameLoop m_Loop = null!;
    private int m_Frame;

    [GlobalSetup(Target = nameof(HundredItems))]
    public void BuildShort() => Build(100);

    [GlobalSetup(Target = nameof(HundredThousandItems))]
    public void BuildLong() => Build(100_000);

    [GlobalCleanup]
    public void End() => m_Loop.Dispose();

    [Benchmark(Baseline = true)]
    public bool HundredItems() => Drag();

    [Benchmark]
    public bool HundredThousandItems() => Drag();

    private void Build(int count)
    {
        m_Loop = new GameLoop();
        AppFacts.ScreenSize = new Vector2(540, 960);
        CenteredSnapScrollList list = SceneFile.Parse(Scene, "carousel").Build(m_Loop.World)[0].GetComponent<CenteredSnapScrollList>()!;
        list.SetData(count, static (index, card) => card.GetComponent<Image>()!.Color = new Color(index % 7 / 7f, 0, 0), count / 2);
        m_Loop.Input.Report(InputEvent.PointerDown(new Vector2(270, 480)));
    }

    // To and fro over thirty cards, so fast that every other frame has one to recycle.
    private bool Drag()
    {
        m_Frame = (m_Frame + 1) % 120;
        m_Loop.Input.Report(InputEvent.PointerMove(new Vector2(Math.Abs(m_Frame - 60) * 60, 480)));
        m_Loop.RunFrame(1 / 60f);
        return m_Loop.Ui.NeedsPaint;
    }
}
