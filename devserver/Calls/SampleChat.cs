/*
 * Keeps one list of messages in memory, which AddChat creates and its two handlers share through
 * their closures. A sent message is appended with the next version and pushed to the connected
 * clients, and then the owl's answer takes the same way. The list doubles as the lock that guards
 * it, since calls can run at the same time.
 */
using Tavu.Scheme;

namespace DevServer.Calls;

/// <summary>One chat for everyone: what is sent to it is pushed to every client, and an owl has an answer to it.</summary>
public static class SampleChat
{
    private const int MostKept = 100;

    private static readonly BaseAttrib owl = new() { Uid = 1, Name = "猫头鹰" };

    private static readonly string[] answers =
    [
        "咕咕！摩天轮顶上能看见整个山谷。",
        "小鸡今天吃饱了吗？",
        "夜里记得去看萤火虫，它们喜欢安静的人。",
        "说得好，我要记在羽毛上。",
    ];

    public static void AddChat(this LocalServer server)
    {
        // The first message also gives the version count its start: spoken is never empty, so
        // spoken[^1] in Say can't fail.
        var spoken = new List<ChatMessage> { Message(1, owl, "欢迎来到山谷广场！说句话吧，我听着呢。") };

        server.Services.On<GetChatHistoryArgs, GetChatHistoryReply>(ChattingService.RouteGetChatHistory(""), (_, _) =>
        {
            lock (spoken)
            {
                // The spread copies the list under the lock, because the reply is encoded later,
                // when another call may be changing it.
                return new GetChatHistoryReply { Msgs = [.. spoken] };
            }
        });
        server.Services.On<SendChatMsgArgs, SendChatMsgReply>(ChattingService.RouteSendChatMsg(""), (args, call) =>
        {
            long version = Say(new BaseAttrib { Uid = call.Claims.UserId }, args.Text, args.MsgType);
            // With one speaker at a time clients get versions 2, 4, 6 and 8, which pick answers 1,
            // 2, 3 and 0.
            Say(owl, answers[version / 2 % answers.Length], ChatMsgType.CMT_PlainText);
            return new SendChatMsgReply { Ver = version };

            long Say(BaseAttrib speaker, string? text, ChatMsgType type)
            {
                ChatMessage message;
                lock (spoken)
                {
                    message = Message(spoken[^1].Version + 1, speaker, text, type);
                    spoken.Add(message);
                    // At 101 messages the oldest one goes; up to 100 the count to remove is 0.
                    spoken.RemoveRange(0, Math.Max(0, spoken.Count - MostKept));
                }

                server.Gateway.Push(new OnChatEvent { Uid = message.Uid, Sid = args.Sid, ChatMsg = message });
                return message.Version;
            }
        });
    }

    private static ChatMessage Message(long version, BaseAttrib speaker, string? text, ChatMsgType type = ChatMsgType.CMT_PlainText) =>
        new()
        {
            Uid = speaker.Uid ?? 0,
            Time = DateTimeOffset.UtcNow.ToUnixTimeMilliseconds(),
            Version = version,
            Text = text,
            MsgType = type,
            Attrib = speaker,
        };
}
