/*
 * Runs the chat page from connecting to leaving. OnStart creates the chat, hooks up the controls
 * and starts Begin, which shows the history and then listens for new lines; both go through Add,
 * which clones a bubble for each line. Say sends what was typed, and OnFrame drives the chat until
 * OnDestroy disposes of it.
 */
using CustomUi;
using Engine;
using Engine.Ui;
using GameLogic;
using GameLogicProto;

namespace GameApp;

/// <summary>The square: what everybody says, and a field to say something oneself.</summary>
public sealed class ChatPage : Component
{
    [Stored]
    private Text m_State = null!;

    [Stored]
    private CustomScrollRect m_Lines = null!;

    /// <summary>What others say; each line is a copy.</summary>
    [Stored]
    private ChatBubble m_Theirs = null!;

    [Stored]
    private ChatBubble m_Own = null!;

    [Stored]
    private CustomInputField m_Input = null!;

    [Stored]
    private CustomButton m_Send = null!;

    private SquareChat m_Chat = null!;

    protected override void OnStart()
    {
        m_State.Text = UIUtil.Lang("chat.connecting");
        m_Chat = new SquareChat(GameMain.Instance.Self);
        m_Chat.ConnectionChanged += isOpen => m_State.Text = UIUtil.Lang(isOpen ? "chat.connected" : "chat.connecting");
        m_Send.OnClick.AddListener(() => Say().Forget());
        m_Input.OnSubmitted.AddListener(_ => Say().Forget());
        m_Input.Focus();
        Begin().Forget();
    }

    protected override void OnFrame() => m_Chat.Update(Time.UnscaledDelta);

    /// <summary>
    /// The chat is still null if the page goes before OnStart has run.
    /// </summary>
    protected override void OnDestroy() => m_Chat?.Dispose();

    private async Task Begin()
    {
        IEnumerable<ChatLine> history = await m_Chat.ReadHistory();
        // The page may have been destroyed during the wait.
        if (!IsDestroyed)
        {
            foreach (ChatLine line in history)
            {
                Add(line);
            }

            // Listening starts once the history is in, so that new lines are added after it.
            m_Chat.Received += Add;
        }
    }

    private async Task Say()
    {
        string text = m_Input.Text.Trim();
        if (text.Length == 0)
        {
            return;
        }

        // The field is emptied before the wait, so that the next line can be typed meanwhile.
        m_Input.SetText("", notify: false);
        m_Input.Focus();
        if (await m_Chat.Say(text) is { } error && !IsDestroyed)
        {
            m_State.Text = string.Format(UIUtil.Lang("chat.failed"), error);
            // A text that failed is put back, unless something new has been typed by then.
            if (m_Input.Text.Length == 0)
            {
                m_Input.SetText(text, notify: false);
            }
        }
    }

    private void Add(ChatLine line)
    {
        ChatBubble template = line.IsOwn ? m_Own : m_Theirs;
        SceneObject row = template.Owner.Clone(template.Transform.Parent);
        row.SetActive(true);
        row.GetComponent<ChatBubble>()!.Show(line);
        m_Lines.NormalizedPosition = default;
    }
}
