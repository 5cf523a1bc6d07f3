/*
 * Drives a CenteredSnapScrollList through whole gestures and checks which item it settles on,
 * where its cards stand and what it tells its listener. The constructor builds the list from a
 * scene text and attaches the listener before any SetData, so the first announcement is recorded
 * too. Most tests fill the list with Bind, which names each card after its item, then pass short
 * step words to Do. Do turns them into calls, pointer events or frames, and Row reads the shown
 * cards back as text. Report remembers the last pointer position, which the steps "move" and
 * "drop" continue from, so they need an earlier "drag".
 */
using System.Globalization;
using System.Numerics;
using CustomUi;
using Engine;
using Engine.Input;
using Engine.Tests.Ui;
using Engine.Ui;

namespace Ui.Tests.widgets;

/// <summary>The view is 200 wide, and cards of 60 follow each other at 80.</summary>
public sealed class CenteredSnapScrollListTests : IDisposable
{
    private const string Scene = """
        { "objects": [ { "name": "list", "components": [
            { "type": "UiTransform", "sizeDelta": [200, 200] }, { "type": "CustomNoneGraphic" },
            { "type": "CenteredSnapScrollList", "m_Viewport": ".", "m_ItemTemplate": "./card", "m_PaddingLeft": 30 } ],
          "children": [ { "name": "card", "components": [ { "type": "UiTransform", "sizeDelta": [60, 60], "pivot": [0, 0] } ] } ] } ] }
        """;

    // Two pixels to a unit: every drag here must be converted.
    private readonly UiStage m_Stage = new(scale: 2);
    private readonly ConsoleLog m_Log = new();
    private readonly List<int> m_Told = [];
    private readonly List<int> m_Bound = [];
    private readonly CenteredSnapScrollList m_List;
    private Vector2 m_LastReported;

    public CenteredSnapScrollListTests()
    {
        m_List = SceneFile.Parse(Scene, "list").Build(m_Stage.Loop.World, m_Stage.Canvas.Transform)[0]
            .GetComponent<CenteredSnapScrollList>()!;
        m_List.OnSelectionChanged = m_Told.Add;
    }

    /// <summary>
    /// The first child is the template that the cards are copied from, so it is skipped. Hidden
    /// cards awaiting reuse are included, in child order.
    /// </summary>
    private IEnumerable<UiTransform> Cards => m_List.Transform.Children.Skip(1).Cast<UiTransform>();

    /// <summary>
    /// Reused cards keep their place among the children, so only sorting by position gives the
    /// order seen on screen.
    /// </summary>
    private IEnumerable<UiTransform> ShownCards => Cards.Where(c => c.Owner.ActiveSelf).OrderBy(c => c.AnchoredPosition.X);

    /// <summary>Each shown card's item and place, from the left.</summary>
    private string Row => string.Join(" ", ShownCards.Select(c => FormattableString.Invariant($"{c.Name}@{c.AnchoredPosition.X}")));

    public void Dispose()
    {
        m_Log.Dispose();
        m_Stage.Dispose();
    }

    [Fact]
    public void DraggingAllocatesNothingOnceEnoughCardsAreMade()
    {
        // Item 50,000 lies far from both ends, so the drag never meets a limit. The callback is
        // static and captures nothing, and it adds an Image only to a card that has none, so a
        // reused card costs nothing.
        m_List.SetData(100_000, static (index, card) => _ = card.GetComponent<Image>() ?? card.Owner.AddComponent<Image>(), 50_000);
        Vector2 middle = ((UiTransform)m_List.Transform).ScreenCenter;
        m_Stage.Loop.Input.Report(InputEvent.PointerDown(middle));
        // The first run makes the cards and images that this movement needs; the second, over the
        // same path with the pointer still down, must manage with those.
        DragToAndFro();
        long before = GC.GetAllocatedBytesForCurrentThread();
        DragToAndFro();
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);

        void DragToAndFro()
        {
            for (int frame = 0; frame < 120; frame++)
            {
                // The offset falls from 1200 pixels to 0 and climbs again every 40 frames. At two
                // pixels to a unit that is 600 units, or 7.5 cards, so cards leave and return at
                // both sides.
                m_Stage.Loop.Input.Report(InputEvent.PointerMove(middle + new Vector2(Math.Abs((frame % 40) - 20) * 60, 0)));
                m_Stage.Frame();
                _ = m_Stage.Loop.Ui.NeedsPaint;
            }
        }
    }

    /// <summary>
    /// Positions count from the middle of the view. A drop goes to the nearest item and a tie to
    /// the even one: 40 of 80 units past item 2 is 2.5 and returns to 2, past item 3 it is 3.5 and
    /// goes on to 4. An end item can be pulled 100 units at most, so 900 leaves item 8 at -100.
    /// After "next, half" the row has covered 70 of 80 units; dragging 10 more puts item 1 at 0,
    /// but the pointer is still down, so 1 isn't told.
    /// </summary>
    [Theory]
    [InlineData(0, 3, "drag 50, drop, next, prev, rest", 0, "0", "")]
    [InlineData(0, 0, "to 4, rest", 0, "0 0", "")]
    [InlineData(9, 99, "next, rest", 8, "8", "6@-160 7@-80 8@0")]
    [InlineData(9, -1, "prev, rest", 0, "0", "0@0 1@80 2@160")]
    [InlineData(9, 2, "drag 40, drop, rest", 2, "2 2", "0@-160 1@-80 2@0 3@80 4@160")]
    [InlineData(9, 3, "drag 40, drop, rest", 4, "3 4", "2@-160 3@-80 4@0 5@80 6@160")]
    [InlineData(9, 2, "drag 41, drop", 3, "2", "0@-201 1@-121 2@-41 3@39 4@119 5@199")]
    [InlineData(9, 0, "drag -900", 0, "0", "0@100 1@180")]
    [InlineData(9, 0, "drag 900", 0, "0", "7@-180 8@-100")]
    [InlineData(9, 0, "drag 900, drop, rest", 8, "0 8", "6@-160 7@-80 8@0")]
    [InlineData(9, 0, "next, next", 2, "0", "0@0 1@80 2@160")]
    [InlineData(9, 0, "next, half", 1, "0", "0@-70 1@10 2@90 3@170")]
    [InlineData(9, 0, "next, half, next, rest", 2, "0 2", "0@-160 1@-80 2@0 3@80 4@160")]
    [InlineData(9, 0, "next, half, drag 10, rest", 1, "0", "0@-80 1@0 2@80 3@160")]
    [InlineData(9, 0, "to 99, half, data 2, rest", 0, "0 0", "0@0 1@80")]
    [InlineData(9, 0, "drag 70, hide, drop, show, rest", 1, "0 1", "0@-80 1@0 2@80 3@160")]
    [InlineData(9, 0, "drag 10, finger 50, rest", 0, "0", "0@-10 1@70 2@150 3@230")]
    [InlineData(9, 0, "next, destroy, rest", 1, "0", "")]
    [InlineData(9, 4, "drag 10, scale 0, move 50, drop, rest", 4, "4 4", "2@-160 3@-80 4@0 5@80 6@160")]
    [InlineData(9, 0, "lose 1, next, rest", 1, "0 1", "0@-80 1@0 2@80 3@160")]
    [InlineData(9, 0, "lose 1, to 6, rest", 6, "0 6", "4@-160 5@-80 6@0 7@80 8@160")]
    [InlineData(9, 0, "data 1, lose 2, data 9", 0, "0 0 0", "0@0 1@80 2@160")]
    public void ComesToRestOnAnItem(int count, int initial, string steps, int current, string expectedTold, string expectedRow)
    {
        m_List.SetData(count, Bind, initial);
        foreach (string[] step in steps.Split(", ").Select(s => s.Split(' ')))
        {
            Do(step[0], step.Length > 1 ? int.Parse(step[1], CultureInfo.InvariantCulture) : 0);
        }

        // CurrentIndex runs ahead of the telling: "next, next" gives 2 at once, while only the 0
        // from SetData has been told and the row hasn't moved, because neither step runs a frame.
        Assert.Equal((current, expectedTold, expectedRow), (m_List.CurrentIndex, string.Join(" ", m_Told), Row));
        Assert.Empty(m_Log.Take());
    }

    [Fact]
    public void CardsShrinkAwayFromTheMiddleAndAreReusedInTheOrderTheyLeft()
    {
        m_List.SetData(100_000, Bind);
        // The cards stand at 0, 80 and 160. The sizes fit a fall of 0.35 over 100 units: 1.2 -
        // 0.35 * 0.8 = 0.92 at 80, and 0.85 from 100 outwards.
        Assert.Equal([1.2f, 0.92f, 0.85f], ShownCards.Select(c => MathF.Round(c.LocalScale.X, 3)));
        Assert.All(ShownCards, c => Assert.Equal((c.LocalScale.X, 1, new Vector2(0.5f)), (c.LocalScale.Y, c.LocalScale.Z, c.Pivot)));

        m_List.RefreshCard(3);
        m_List.RefreshCard(1);
        Do("drag", -20);
        // Item 3 has no shown card, so refreshing it binds nothing, and the short drag brings in
        // no new item. Only the refresh of item 1 adds to the first three binds.
        Assert.Equal([0, 1, 2, 1], m_Bound);

        // The two that were never used come first.
        m_List.SetData(100_000, Bind, 50);
        // In child order the fourth and fifth cards got 48 and 49; the cards that had shown 0, 1
        // and 2 then took 50, 51 and 52.
        Assert.Equal(["50", "51", "52", "48", "49"], Cards.Select(c => c.Name));
        Do("drop", 0);
        Do("to", 99_999);
        Do("rest", 0);
        // Travelling over almost 100,000 items leaves only seven cards in existence.
        Assert.Equal(("99997@-160 99998@-80 99999@0", 7), (Row, Cards.Count()));

        // Without a callback no card is shown, yet the selection is still set and told.
        m_List.SetData(9, onBind: null, 4);
        Assert.Equal(("", 4), (Row, m_Told[^1]));
    }

    [Fact]
    public void ACallbackThatThrowsOrSetsOtherDataLosesNoCard()
    {
        m_List.SetData(3, (index, card) =>
        {
            // The card is named before the throw, so Row can show that item 1 kept its place.
            Bind(index, card);
            if (index == 1)
            {
                throw new InvalidOperationException("no picture");
            }
        });
        Assert.Equal("0@0 1@80 2@160", Row);
        Assert.Equal(["Exception: InvalidOperationException: no picture"], m_Log.Take());

        m_List.SetData(3, (index, card) =>
        {
            Bind(index, card);
            if (index == 1)
            {
                // This replaces the data while the outer SetData is still handing out cards. The
                // outer pass must not put its own items over the new ones, and the empty list
                // below proves that no card was left showing.
                m_List.SetData(9, Bind, 8);
            }
        });
        Assert.Equal("6@-160 7@-80 8@0", Row);
        m_List.SetData(0, Bind);
        Assert.Equal("", Row);
    }

    [Theory]
    [InlineData("data")]
    [InlineData("to")]
    [InlineData("hide")]
    public void ACardMaySetOtherDataWhenItIsDisabled(string step)
    {
        m_List.SetData(9, Bind);
        // The leftmost card holds item 0 and is disabled by all three steps: by the new data, by
        // scrolling to item 8, and by hiding the list.
        ShownCards.First().Owner.AddComponent<Leaver>().Leaves = () => m_List.SetData(20, Bind, 19);
        Do(step, 8);
        Do("rest", 0);
        Do("show", 0);
        Assert.Equal((19, "17@-160 18@-80 19@0"), (m_List.CurrentIndex, Row));
        Assert.Empty(m_Log.Take());
    }

    private void Bind(int index, UiTransform card)
    {
        m_Bound.Add(index);
        card.Name = $"{index}";
    }

    private void Do(string step, int number)
    {
        // A word that no other arm names, such as "destroy", destroys the list. "rest" runs four
        // frames of 0.1 s, which is long enough for a snap to finish.
        Action action = step switch
        {
            "next" => m_List.SelectNext,
            "prev" => m_List.SelectPrev,
            "to" => () => m_List.ScrollToIndex(number),
            "data" => () => m_List.SetData(number, Bind),
            "drag" => () => Drag(InputEvent.Mouse, number),
            "finger" => () => Drag(1, number),
            "move" => () => Report(InputEvent.PointerMove(m_LastReported - new Vector2(2 * number, 0))),
            "scale" => () => m_List.Transform.LocalScale = new Vector3(number),
            "lose" => Cards.First(c => c.Name == $"{number}").Owner.DestroyNow,
            "drop" => () => Report(InputEvent.PointerUp(m_LastReported)),
            "half" => () => m_Stage.Frame(0.15f),
            "rest" => () => Array.ForEach([0.1f, 0.1f, 0.1f, 0.1f], m_Stage.Frame),
            "hide" or "show" => () => m_List.Owner.SetActive(step == "show"),
            _ => m_List.Owner.DestroyNow,
        };
        action();
    }

    // The drag begins with the first movement, and counts from there.
    private void Drag(int pointer, int units) => Report(
        InputEvent.PointerDown(new Vector2(240, 200), pointer),
        InputEvent.PointerMove(new Vector2(200, 200), pointer),
        InputEvent.PointerMove(new Vector2(200 - (2 * units), 200), pointer));

    /// <summary>
    /// Sends the events in one go and then runs a frame of zero length, so the input is handled but
    /// no snap moves on.
    /// </summary>
    private void Report(params InputEvent[] events)
    {
        Array.ForEach(events, input => m_Stage.Loop.Input.Report(input));
        m_LastReported = events[^1].Position;
        m_Stage.Frame(0);
    }

    private sealed class Leaver : Component
    {
        public Action? Leaves { get; set; }

        /// <summary>
        /// The action is cleared before it runs, because the SetData it calls can disable this same
        /// card again and would otherwise repeat without end.
        /// </summary>
        protected override void OnDisable()
        {
            (Action? once, Leaves) = (Leaves, null);
            once?.Invoke();
        }
    }
}
