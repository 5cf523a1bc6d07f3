/*
 * Joins one chat square through the shared TavuManager and turns its messages into ChatLine
 * values. The constructor hooks up the handlers and starts the connection; from then on Receive
 * and ShowState pass what arrives to the two events, while ReadHistory and Say make calls of their
 * own. The owner passes time on through Update and ends with Dispose, which destroys the shared
 * manager's connection.
 */
using GameLogicProto;
using Tavu;
using Tavu.Scheme;

namespace GameLogic;

/// <summary>The chat that everyone in the valley shares.</summary>
public sealed class SquareChat : IDisposable
{
    private const long SquareId = 1;
    private const int TokenHours = 24;
    private const int MostHistory = 30;

    private readonly Account m_Self;

    public SquareChat(Account self)
    {
        m_Self = self;
        // GameConfig must be loaded by now, with a first internal server whose url and token are
        // set.
        LoginServerInfo server = GameConfig.Instance!.InternalServers[0];
        string token = JwtUtils.genJwtToken(
            server.token!, self.Id, self.Id, RoleType.Editor, DeviceType.DeviceComputer, zone: 1, server: 1, TokenHours);
        // The handlers are in place before Init, so that an early change of state or message isn't
        // missed.
        TavuManager.Instance.OnStateChanged += ShowState;
        TavuManager.Instance.Register<OnChatEvent>(Receive);
        TavuManager.Instance.Init(server.url!, token);
    }

    public event Action<ChatLine>? Received;

    public event Action<bool>? ConnectionChanged;

    /// <summary>What was said before, oldest first.</summary>
    public async Task<IEnumerable<ChatLine>> ReadHistory()
    {
        Response<GetChatHistoryReply> reply =
            await TavuManager.Instance.Service<ChattingService>().GetChatHistory(SquareId, 0, false, MostHistory);
        // A failed call and a reply without messages both give an empty sequence.
        return (reply.Code == 0 ? reply.Data?.Msgs ?? [] : []).Select(ToLine);
    }

    /// <summary>Sends a text; the server brings it back to all, the speaker too. The result is what went wrong, or none.</summary>
    public async Task<string?> Say(string text)
    {
        Response<SendChatMsgReply> reply =
            await TavuManager.Instance.Service<ChattingService>().SendChatMsg(SquareId, text, "", "", ChatMsgType.CMT_PlainText);
        return reply.Code == 0 ? null : reply.Error;
    }

    public void Update(float seconds) => TavuManager.Instance.Update(seconds);

    public void Dispose()
    {
        // Detached first, so that a change of state during Destroy no longer reaches
        // ConnectionChanged.
        TavuManager.Instance.OnStateChanged -= ShowState;
        TavuManager.Instance.Destroy();
    }

    private void Receive(OnChatEvent chat)
    {
        if (chat is { Sid: SquareId, ChatMsg: { } message })
        {
            Received?.Invoke(ToLine(message));
        }
    }

    private ChatLine ToLine(ChatMessage message)
    {
        bool isOwn = message.Uid == m_Self.Id;
        // The player's own lines take the account's name, whatever the message says. A speaker
        // without a name is shown by the last four digits of the id, padded with zeros: 120042
        // gives 0042.
        return new ChatLine(isOwn ? m_Self.Name : message.Attrib?.Name ?? $"游客{message.Uid % 10000:D4}", message.Text ?? "", isOwn);
    }

    private void ShowState(ConnState state) => ConnectionChanged?.Invoke(state == ConnState.Opened);
}
