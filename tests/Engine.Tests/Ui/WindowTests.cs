/*
 * Drives the engine through a real window on a virtual screen: xdotool sends mouse and key events
 * to the X server, and the window's driver brings them to a button and an input field. An Xdo call
 * only sends; RunUntil then runs the loop until the effect is seen, so each step waits for the one
 * before.
 */
using System.Diagnostics;
using System.Numerics;
using Engine.Desktop;
using Engine.Tests.Graphics;
using Engine.Ui;

namespace Engine.Tests.Ui;

public sealed class WindowTests
{
    [Fact]
    public void ARealWindowGetsRealClicksAndKeys()
    {
        using var loop = new GameLoop();
        using DesktopWindow window = VirtualScreen.OpenWindow(200, 200);
        var driver = new WindowDriver(loop, window);
        Canvas canvas = new SceneObject("Canvas", typeof(Canvas)).GetComponent<Canvas>()!;
        Button button = Add("button", 150).AddComponent<Button>();
        InputField field = Add("field", 50).AddComponent<InputField>();
        field.TextComponent = Add("text", 50).AddComponent<Text>();
        field.TextComponent.RaycastTarget = false;
        int clicks = 0;
        button.OnClick.AddListener(() => clicks++);

        // The tool sees the window where the X server put it.
        Xdo("search --sync --name ^test$ windowmove 0 0 windowfocus --sync");
        // X counts y from the top and the canvas from the bottom: 50 here is the button at 150 in
        // a window 200 high.
        Xdo("mousemove 100 50 click 1");
        RunUntil(() => clicks == 1);
        Xdo("mousemove 100 150 click 1");
        RunUntil(() => field.IsFocused);
        Xdo("type --delay 30 Hi5");
        RunUntil(() => field.Text == "Hi5");
        Xdo("key BackSpace");
        RunUntil(() => field.Text == "Hi");
        Assert.Equal(1, clicks);

        SceneObject Add(string name, float y)
        {
            SceneObject obj = new(name, typeof(Image));
            var transform = (UiTransform)obj.Transform;
            transform.SetParent(canvas.Transform, keepWorldPlacement: false);
            transform.AnchorMin = transform.AnchorMax = Vector2.Zero;
            transform.AnchoredPosition = new Vector2(100, y);
            return obj;
        }

        void RunUntil(Func<bool> condition)
        {
            var clock = Stopwatch.StartNew();
            // The time limit is part of the condition, so the loop ends even if nothing happens.
            // The assertion after it tells success from a timeout.
            driver.RunUntil(() => condition() || clock.Elapsed > TimeSpan.FromSeconds(20));
            Assert.True(condition());
        }
    }

    private static void Xdo(string arguments)
    {
        var start = new ProcessStartInfo("xdotool", arguments);
        start.Environment["DISPLAY"] = VirtualScreen.Display;
        using Process tool = Process.Start(start)!;
        Assert.True(tool.WaitForExit(TimeSpan.FromSeconds(20)));
    }
}
