using Tavu.Scheme;

namespace DevServer.Calls;

/// <summary>One chat for everyone: what is sent to it is pushed to every client.</summary>
public static class SampleChat
{
    public static void AddChat(this LocalServer server)
    {
        var version = 0L;
        server.Services.On<SendChatMsgArgs, SendChatMsgReply>(ChattingService.RouteSendChatMsg(""), (args, call) =>
        {
            var message = new ChatMessage
            {
                Uid = call.Claims.UserId,
                Time = DateTimeOffset.UtcNow.ToUnixTimeMilliseconds(),
                Version = Interlocked.Increment(ref version),
                Text = args.Text,
                MsgType = args.MsgType,
            };
            server.Gateway.Push(new OnChatEvent { Uid = message.Uid, Sid = args.Sid, ChatMsg = message });
            return new SendChatMsgReply { Ver = message.Version };
        });
    }
}
