/*
 * Logs each callback of a component as its label and the step's name, in a static list that tests
 * compare as one string. Write also runs the action planted under that text, which lets a test
 * change the world from inside a callback. Both collections are shared by all instances and keep
 * their content until Reset.
 */
namespace Engine.Tests.Scene;

/// <summary>Writes down its steps.</summary>
public sealed class Recorder : Component
{
    public static readonly List<string> Steps = [];

    /// <summary>What happens within a step, by its text in the list.</summary>
    public static readonly Dictionary<string, Action> Acts = [];

    [Stored("m_Label")]
    public string Label = "";

    [Stored("m_Friend")]
    public Recorder? Friend;

    [Stored("m_Outside")]
    public SceneObject? Outside;

    protected override void OnCreate() => Write("create");

    protected override void OnEnable() => Write("enable");

    protected override void OnStart() => Write("start");

    protected override void OnFrame() => Write("frame");

    protected override void OnLateFrame() => Write("late");

    protected override void OnDisable() => Write("disable");

    protected override void OnDestroy() => Write("destroy");

    public static void Reset()
    {
        Steps.Clear();
        Acts.Clear();
    }

    /// <summary>What was written since the last call.</summary>
    public static string Take()
    {
        string steps = string.Join(", ", Steps);
        Steps.Clear();
        return steps;
    }

    private void Write(string step)
    {
        string text = $"{Label} {step}";
        Steps.Add(text);
        // Removed before it runs, so an action fires once even if it brings about the same step
        // again.
        if (Acts.Remove(text, out Action? act))
        {
            act();
        }
    }
}
