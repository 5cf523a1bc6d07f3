/*
 * Checks the immediate GUI, whose drawers subscribe to Gui.Pass and are called anew as frames run.
 * The tests drive it through a UiStage: Frame runs the loop, Paint brings the picture up to date
 * and Pixel reads it back. GUI rectangles count y down from the top, whereas pixels and pointer
 * positions count it up from the bottom.
 */
using System.Numerics;
using Engine.Input;
using Engine.Ui;

namespace Engine.Tests.Ui;

public sealed class ImmediateGuiTests : IDisposable
{
    private readonly UiStage m_Stage = new();

    private ImmediateGui Gui => m_Stage.Loop.Gui;

    public void Dispose() => m_Stage.Dispose();

    [Fact]
    public void WhatAPassDrawsIsSeenInTheSameFrameAndPaintedOnlyWhenItChanges()
    {
        string text = "one";
        void Draw() => Gui.Box(new Rect(0, 0, 100, 50), text);
        Gui.Pass += Draw;
        m_Stage.Frame();
        m_Stage.Paint();
        // The stage is 200 high, so a box 50 high at the top ends at 150: 152 is inside it, 148
        // outside.
        Assert.Equal(("#666666", "#ffffff"), (m_Stage.Pixel(2, 152), m_Stage.Pixel(2, 148)));
        m_Stage.Frame();
        Assert.False(m_Stage.Loop.Ui.NeedsPaint);

        text = "two";
        m_Stage.Frame();
        Assert.True(m_Stage.Loop.Ui.NeedsPaint);

        Gui.Pass -= Draw;
        m_Stage.Frame();
        m_Stage.Paint();
        Assert.Equal("#ffffff", m_Stage.Pixel(2, 152));
        Assert.Equal([m_Stage.Canvas.Owner], m_Stage.Loop.World.Roots);
        Assert.Throws<InvalidOperationException>(Draw);
    }

    [Fact]
    public void AButtonTellsEachClickOnceWhateverElseIsDrawnFailsOrGoes()
    {
        int clicks = 0;
        bool hasTitle = false;
        Gui.Pass += () => throw new InvalidOperationException("Another drawer's fault.");
        Gui.Pass += () =>
        {
            if (hasTitle)
            {
                Gui.Label(new Rect(0, 0, 200, 200), "title");
            }

            clicks += Gui.Button(new Rect(0, 0, 100, 50), "button") ? 1 : 0;
        };
        m_Stage.Frame();
        var on = new Vector2(50, 175);
        m_Stage.Send(InputEvent.PointerDown(on), InputEvent.PointerUp(on), InputEvent.KeyDown(Key.Enter));
        m_Stage.Click(50, 25);
        // One click comes from the pointer and one from Enter; the click at y 25 misses, as the
        // button spans 150 to 200.
        Assert.Equal(2, clicks);

        hasTitle = true;
        m_Stage.Frame();
        m_Stage.Click(on.X, on.Y);
        m_Stage.Loop.World.Find(nameof(ImmediateGui))!.DestroyNow();
        m_Stage.Frame();
        m_Stage.Click(on.X, on.Y);
        // One more came while the title was drawn first, and one after the GUI's own object was
        // destroyed and a frame had run.
        Assert.Equal(4, clicks);
    }
}
