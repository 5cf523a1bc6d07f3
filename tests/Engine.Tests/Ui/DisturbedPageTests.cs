/*
 * Compares a page that has been used and disturbed at random with clones of it. The theory first
 * plays its rounds on one page: UseAndDisturb, ComeToRest, a clone put aside, and Examine, which
 * notes pictures, hits and answers. It then puts each clone in the page's place and examines it
 * from the same start with the same random seed. Use, Disturb and the listeners share m_Page,
 * m_Mouse, m_IsPressed and m_OnEvent, so the order of these calls matters. The same seed gives the
 * same run, which lets a failure be repeated.
 */
using System.Numerics;
using Engine.Input;
using Engine.Ui;
using SkiaSharp;

namespace Engine.Tests.Ui;

/// <summary>
/// Parts of a page are hidden, destroyed and moved while a person uses it, also by the listeners of its own controls.
/// After each round it must look and answer like a copy that has only its stored values, and none of its past.
/// </summary>
public sealed class DisturbedPageTests : IDisposable
{
    private const int Rounds = 12;

    private readonly UiStage m_Stage = new(scale: 1.5f);
    private readonly List<string> m_Faults = [];
    /// <summary>
    /// What was done to the page, in order; the last thirty entries go into the messages of failed
    /// checks.
    /// </summary>
    private readonly List<string> m_Past = [];
    /// <summary>
    /// Filled by the listeners and by Examine, which empties it before its own input begins.
    /// </summary>
    private readonly List<string> m_Answers = [];
    private SceneObject m_Page;
    private Vector2 m_Mouse;
    private bool m_IsPressed;
    /// <summary>
    /// A single disturbance waiting for the next event of a control. Hear takes it, and
    /// UseAndDisturb clears it if no event came.
    /// </summary>
    private Action? m_OnEvent;

    public DisturbedPageTests()
    {
        // Before the page is built, so that messages written during the building count as faults
        // too.
        EngineConsole.Written += NoteFault;
        m_Page = ControlsPage.Build(m_Stage);
    }

    public static TheoryData<int> Seeds => [.. Enumerable.Range(1, 40)];

    private UiSystem Ui => m_Stage.Loop.Ui;

    public void Dispose()
    {
        // The event is static: without this it would keep the instance alive and pass it the
        // messages of later tests.
        EngineConsole.Written -= NoteFault;
        m_Stage.Dispose();
    }

    [Theory]
    [MemberData(nameof(Seeds))]
    public void ItLooksAndAnswersLikeAFreshCopy(int seed)
    {
        var random = new Random(seed);
        var shelf = new SceneObject("shelf");
        // Inactive, so that the clones waiting on it take no part in what is seen and hit.
        shelf.SetActive(false);
        var rounds = new List<Round>();
        Listen();
        for (int i = 0; i < Rounds; i++)
        {
            UseAndDisturb(random);
            ComeToRest();
            // Cloned before Examine, whose input changes the page.
            SceneObject copy = m_Page.Clone(shelf.Transform);
            // Draws the seed here, so that both examinations of this round get the same random
            // numbers.
            var start = new Start(Ui.Selection.Selected?.Name, m_Mouse, random.Next());
            rounds.Add(new Round(copy, start, string.Join("; ", m_Past.TakeLast(30)), Examine(start)));
            // Checked in each round, while the last entries of the past still tell what led to the
            // fault.
            Assert.True(m_Faults.Count == 0, $"{m_Faults.FirstOrDefault()}\nafter {string.Join("; ", m_Past.TakeLast(30))}");
        }

        foreach ((SceneObject copy, Start start, string past, Result used) in rounds)
        {
            // The selection must not point into the page that is about to be destroyed.
            Ui.Selection.Select(null);
            m_Page.DestroyNow();
            m_Page = copy;
            // Leaving the inactive shelf is what brings the clone to life; the frame after it lets
            // the clone lay itself out.
            copy.Transform.SetParent(null);
            m_Stage.Frame();
            Listen();
            Result fresh = Examine(start);
            // The hits come first, as different hits would also explain different answers and
            // pictures.
            Assert.True(fresh.Hits == used.Hits, $"Pointers hit other things after {past}");
            Assert.True(UiStage.LookAlike(fresh.Before, used.Before), $"It looks different after {past}");
            Assert.True(fresh.Answers == used.Answers, $"It answers\n{used.Answers}\nand not\n{fresh.Answers}\nafter {past}");
            Assert.True(UiStage.LookAlike(fresh.After, used.After), $"It looks different after {past}\nand then {used.Answers}");
        }

        // Also covers the clones, whose faults the first loop could not see.
        Assert.Empty(m_Faults);
    }

    private void UseAndDisturb(Random random)
    {
        for (int i = 0; i < 8; i++)
        {
            // A third of the steps disturb the page directly. In a third of the others the
            // disturbance waits for a control's event, and so strikes while that control is still
            // calling its listeners.
            if (random.Next(3) == 0)
            {
                Disturb(random);
            }
            else
            {
                m_OnEvent = random.Next(3) == 0 ? () => Disturb(random) : null;
                m_Past.Add(Use(random));
                // An event of a later step must not set off what was meant for this one.
                m_OnEvent = null;
            }

            // Painting after about half of the steps lets changes pile up at times and be drawn
            // singly at others.
            if (random.Next(2) == 0)
            {
                m_Stage.Paint();
            }
        }
    }

    private string Use(Random random)
    {
        Selectable[] controls = [.. m_Page.GetComponentsInChildren<Selectable>()];
        int kind = random.Next(8);
        // Without an active control, these kinds fall through to a key press.
        if (kind < 4 && controls.Length > 0)
        {
            // The 0.3 keeps a centre on a half pixel from being rounded either way: 41.5 becomes
            // 41.8, then 42 and at last 42.37.
            m_Mouse = controls[random.Next(controls.Length)].UiTransform.ScreenCenter + new Vector2(0.3f);

            // Off all edges, where rounding would decide.
            m_Mouse = new Vector2(MathF.Round(m_Mouse.X), MathF.Round(m_Mouse.Y)) + new Vector2(0.37f);
            m_Stage.Send(InputEvent.PointerMove(m_Mouse));
            // Sends nothing if the button is still held from an earlier press, in which case the
            // move above was a drag.
            SetPressed(true);
            // Kind 0 keeps the button down for the steps that follow; the other three complete a
            // click.
            SetPressed(kind == 0);
            return $"{(kind == 0 ? "press" : "click")} {Ui.Hit(m_Mouse)?.Name}";
        }

        Key[] keys = [Key.Tab, Key.Enter, Key.Left, Key.Right, Key.Up, Key.Down];
        InputEvent input = kind switch
        {
            4 => InputEvent.PointerMove(m_Mouse += new Vector2(random.Next(-30, 30), random.Next(-30, 30))),
            5 => InputEvent.Typed("字"),
            _ => InputEvent.KeyDown(keys[random.Next(keys.Length)]),
        };
        m_Stage.Send(input);
        return $"{input.Kind} {input.Key}";
    }

    private void Disturb(Random random)
    {
        // The drop-down's template is no part of what is seen, and a field switches its placeholder itself.
        SceneObject[] all = [.. Objects().Where(o => o != m_Page && o.Name is not ("template" or "items" or "item" or "option"))];
        SceneObject[] hidden = [.. all.Where(o => !o.ActiveSelf)];
        // What has the keyboard or lies under the pointer is the likeliest to be upset by a
        // change, so it is chosen more often than chance would.
        SceneObject? inUse = random.Next(2) == 0 ? Ui.Selection.Selected : Ui.Hit(m_Mouse);
        // Pick can't draw from an empty array.
        if (all.Length == 0)
        {
            return;
        }

        SceneObject target = all.Contains(inUse) && random.Next(2) == 0 ? inUse! : Pick(all);
        // In a quarter of the cases the parent is taken instead, but not the page itself. Parent
        // can't be null here, since the page is left out above.
        target = random.Next(4) == 0 && target.Transform.Parent!.Owner != m_Page ? target.Transform.Parent.Owner : target;
        Component[] switches = [.. target.Components.Where(c => c is not (Transform or UiRenderer) && c.Name != "placeholder")];
        // A number whose condition isn't met does nothing, so some calls leave the page as it is.
        switch (random.Next(14))
        {
            case 0:
                Do("hide", () => target.SetActive(false));
                break;
            case 1 or 2 when hidden.Length > 0:
                target = Pick(hidden);
                Do("show", () => target.SetActive(true));
                break;
            case 3 or 4:
                Do("hide and show", () => Array.ForEach([false, true], target.SetActive));
                break;
            case 5 when target.GetComponent<Canvas>() == null:
                // Destroy and DestroyNow are both tried.
                Do("destroy", random.Next(2) == 0 ? target.Destroy : target.DestroyNow);
                break;
            case 6 or 7 or 8 when char.IsUpper(target.Name[0]):
                SceneObject parent = Pick([m_Page, .. all.Where(o => o.Name.EndsWith("Panel") || o.GetComponent<Canvas>() != null)]);
                // An object can't hang below itself or one of its own descendants.
                if (!target.SelfAndDescendants().Contains(parent))
                {
                    Do($"hang below {parent.Name}", () => target.Transform.SetParent(parent.Transform, random.Next(2) == 0));
                }

                break;
            case 9:
                Do("reorder", () => target.Transform.SiblingIndex = random.Next(4));
                break;
            case 10:
                Do("shift", () => target.Transform.LocalPosition += new Vector3(random.Next(-9, 9), random.Next(-9, 9), 0));
                break;
            case 11 when target.Transform is UiTransform rectangle:
                // Mirrors the pivot: (0,1) becomes (1,0), while one in the middle stays.
                Do("turn the pivot of", () => rectangle.Pivot = Vector2.One - rectangle.Pivot);
                break;

            // A toggle or a field that has never run hasn't told its parts yet what to show.
            case 12 when switches.Length > 0 && Pick(switches) is not (Toggle or InputField) and var switched:
                Do($"switch {switched.GetType().Name} of", () => switched.Enabled = !switched.Enabled);
                break;
            case 13 when switches.Length > 0 && Pick(switches) is not (Toggle or InputField) and var removed:
                Do($"take {removed.GetType().Name} from", removed.Destroy);
                break;
        }

        T Pick<T>(T[] items) => items[random.Next(items.Length)];

        void Do(string what, Action change)
        {
            // Noted before the change, so that the list already names it when the change itself
            // leads to a fault.
            m_Past.Add($"{what} {target.Name}");
            change();
        }
    }

    /// <summary>What a person sees, hits, and gets for some random input.</summary>
    private Result Examine(Start start)
    {
        // A field that has just got the keyboard has all its text selected.
        Ui.Selection.Select(Objects().FirstOrDefault(o => o.Name == start.Selected));
        // Sets m_Mouse as well, since Use moves on from there.
        m_Stage.Send(InputEvent.KeyDown(Key.A, KeyModifiers.Control), InputEvent.PointerMove(m_Mouse = start.Mouse));
        m_Stage.Frame(seconds: 0.45f);
        byte[] before = Picture();
        // Places 10 pixels apart over 300 by 300, off the whole numbers: 31 gives (15.3, 15.3).
        IEnumerable<Vector2> grid = Enumerable.Range(0, 900).Select(i => new Vector2((i % 30) + 0.53f, (i / 30) + 0.53f) * 10);
        string hits = string.Join(',', grid.Select(place => Ui.Hit(place)?.Name));

        m_Answers.Clear();
        var random = new Random(start.Seed);
        for (int i = 0; i < 8; i++)
        {
            // Use runs before the selection is read, so each entry tells what had the keyboard
            // after the input.
            m_Answers.Add($"{Use(random)} selects {Ui.Selection.Selected?.Name}");
        }

        ComeToRest();
        // Evens out the text selection once more before the second picture.
        m_Stage.Send(InputEvent.KeyDown(Key.A, KeyModifiers.Control));
        return new Result(before, hits, string.Join("; ", m_Answers), Picture());
    }

    private void ComeToRest()
    {
        SetPressed(false);
        m_Page.GetComponentInChildren<Dropdown>()?.Hide();
        // Twelve seconds in six frames, so that fading, scrolling and delayed work are over before
        // the page is cloned or compared.
        for (int i = 0; i < 6; i++)
        {
            m_Stage.Frame(seconds: 2);
        }
    }

    private void SetPressed(bool isPressed)
    {
        // Only a change is sent, so downs and ups alternate however often this is called.
        if (m_IsPressed != isPressed)
        {
            m_IsPressed = isPressed;
            m_Stage.Send(isPressed ? InputEvent.PointerDown(m_Mouse) : InputEvent.PointerUp(m_Mouse));
        }
    }

    private void Listen()
    {
        // Hidden controls are included, because they may be shown later. Called once for each
        // page, as a second call would double the answers.
        foreach (Component control in m_Page.GetComponentsInChildren<Component>(includeInactive: true))
        {
            (control as Button)?.OnClick.AddListener(() => Hear("click"));
            (control as Toggle)?.OnValueChanged.AddListener(on => Hear($"{on}"));
            (control as Slider)?.OnValueChanged.AddListener(value => Hear($"{value:F2}"));
            (control as Scrollbar)?.OnValueChanged.AddListener(value => Hear($"{value:F2}"));
            (control as Dropdown)?.OnValueChanged.AddListener(value => Hear($"{value}"));
            (control as ScrollRect)?.OnValueChanged.AddListener(_ => Hear(null));
            (control as InputField)?.OnValueChanged.AddListener(Hear);
            (control as InputField)?.OnEndEdit.AddListener(text => Hear($"end {text}"));

            void Hear(string? answer)
            {
                // A scroll view passes null: it may set off the disturbance but leaves no answer.
                if (answer != null)
                {
                    m_Answers.Add($"{control.Name}: {answer}");
                }

                (Action? disturb, m_OnEvent) = (m_OnEvent, null);
                // The field has been emptied by now, so events that the disturbance itself raises
                // don't start another.
                disturb?.Invoke();
            }
        }
    }

    /// <summary>Without an open list, which is the drop-down's own.</summary>
    private IEnumerable<SceneObject> Objects() => m_Page.SelfAndDescendants().Except(
        m_Page.SelfAndDescendants().Where(o => o.Name is "Dropdown List" or "Blocker").SelectMany(o => o.SelfAndDescendants()));

    private byte[] Picture()
    {
        m_Stage.Paint();
        using SKPixmap pixels = m_Stage.Picture.PeekPixels();
        // Copied, because the span shows the stage's own pixels, which the next painting changes.
        return pixels.GetPixelSpan<byte>().ToArray();
    }

    private void NoteFault(ConsoleMessage message) => m_Faults.Add(message.Text);

    private sealed record Start(string? Selected, Vector2 Mouse, int Seed);

    /// <summary>
    /// Compared member by member, since the equality of a record would compare the arrays by
    /// reference.
    /// </summary>
    private sealed record Result(byte[] Before, string Hits, string Answers, byte[] After);

    private sealed record Round(SceneObject Copy, Start Start, string Past, Result Used);
}
