using System.Numerics;
using System.Text;
using Engine;
using Engine.Ui;

namespace Demo;

/// <summary>
/// Shows the latest lines of the log. It stands on a top object and goes on collecting when its scene has gone, until the
/// viewer of a later scene takes its entries over.
/// </summary>
public sealed class ScreenLoger : Component
{
    internal const float LineHeight = 16.3f;

    // Showing this warning would raise it again.
    private const string MissingCharacter = "The character with Unicode value ";

    [Stored]
    public SceneObject? scrollView;

    [Stored]
    public SceneObject? callbackView;

    [Stored]
    public RichText? logInfo;

    [Stored]
    public SceneObject? scrollContent;

    [Stored]
    public int maxLogs = 1000;

    private readonly Lock m_Lock = new();
    private readonly Queue<Log> logs = new();

    // The text is as it was before the latest trim, though it is made later: once a frame, on the frame loop.
    private readonly List<Log> m_Trimmed = [];
    private readonly StringBuilder m_Text = new();
    private volatile bool m_IsStale;
    private bool m_IsTrimming;
    private bool visible;

    internal Log[] Entries
    {
        get
        {
            lock (m_Lock)
            {
                return [.. logs];
            }
        }
    }

    public void showOrHide()
    {
        visible = !visible;
        scrollView?.SetActive(visible);
        callbackView?.SetActive(!visible);
    }

    public void clearLog()
    {
        lock (m_Lock)
        {
            logs.Clear();
            m_Trimmed.Clear();
        }

        RebuildText();
    }

    /// <summary>Any thread may call it.</summary>
    public void HandleLog(string message, string? stackTrace, ConsoleLevel type)
    {
        lock (m_Lock)
        {
            // The trim's own line, come back through the hook.
            if (m_IsTrimming)
            {
                return;
            }

            logs.Enqueue(new Log(message, stackTrace, type));
            m_IsStale = true;
            Trim();
        }
    }

    protected override void OnCreate()
    {
        Owner.KeepOnSceneChange();
        logInfo?.ReadsMarks = false;
        foreach (ScreenLoger earlier in World.FindAll<ScreenLoger>(includeInactive: true).Where(viewer => viewer != this))
        {
            earlier.Owner.DestroyNow();
            Array.ForEach(earlier.Entries, logs.Enqueue);
        }

        m_IsStale = true;
    }

    protected override void OnEnable() => EngineConsole.Written += Hear;

    protected override void OnDisable() => EngineConsole.Written -= Hear;

    protected override void OnLateFrame()
    {
        if (m_IsStale)
        {
            RebuildText();
        }
    }

    private void Hear(ConsoleMessage message) => HandleLog(message.Text, message.StackTrace, message.Level);

    private void Trim()
    {
        m_Trimmed.Clear();
        if (logs.Count <= maxLogs)
        {
            return;
        }

        while (logs.Count > Math.Max(0, maxLogs))
        {
            m_Trimmed.Add(logs.Dequeue());
        }

        m_IsTrimming = true;
        try
        {
            EngineConsole.Info("超了啊");
        }
        finally
        {
            m_IsTrimming = false;
        }
    }

    private void RebuildText()
    {
        m_IsStale = false;
        if (!logInfo.IsAlive() || !scrollContent.IsAlive())
        {
            return;
        }

        int lines = 0, longest = 0;
        m_Text.Clear();
        lock (m_Lock)
        {
            foreach (Log entry in m_Trimmed.Concat(logs))
            {
                lines++;
                if (!entry.message.StartsWith(MissingCharacter, StringComparison.Ordinal))
                {
                    // The label breaks a line at each of these, but lines are counted by '\n' here and in LogText.
                    string message = entry.message.ReplaceLineEndings("\n").Replace('\v', '\n');
                    m_Text.Append(message).Append('\n');
                    longest = Math.Max(longest, entry.message.Length);

                    // Without room for its further lines, a message would push the newest ones out of reach.
                    lines += message.AsSpan().Count('\n');
                }
            }
        }

        logInfo.Text = m_Text.ToString();
        ((UiTransform)scrollContent.Transform).Size = new Vector2(Math.Max(600, 5f * longest), lines * LineHeight);
        logInfo.UiTransform.Size = new Vector2(Math.Max(1214, 8f * longest), 571);
    }

    internal readonly record struct Log(string message, string? stackTrace, ConsoleLevel type);
}
