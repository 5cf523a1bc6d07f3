/*
 * Holds one filled message for each type that the benchmarks measure, found by its type name. One
 * attrib object is shared by the messages that carry one, so a change to it changes the size of
 * several. The fields are initialised in the order they are written, so attrib has to stay above
 * chatMessage, and both above ByName, or the messages would hold null.
 */
using Tavu;
using Tavu.Scheme;

namespace Benchmarks.Messages;

/// <summary>Messages as a game in play sends and receives them.</summary>
internal static class Samples
{
    /// <summary>
    /// The Uid is beyond 32 bits, and each of the name's six characters takes three bytes in UTF-8,
    /// 18 in all.
    /// </summary>
    private static readonly BaseAttrib attrib = new()
    {
        Uid = 10_002_345_678,
        CreateTime = 1_766_000_000,
        Zone = 3,
        Server = 12,
        Platform = 2,
        Channel = 1001,
        Online = true,
        LastActiveTime = 1_766_741_234,
        Level = 87,
        Name = "凛冬的守望者",
        Head = "head_0231",
        Ext = new() { ["frame"] = "17", ["title"] = "dragonslayer" },
        ClubInfo = new() { Cid = 889_123, Name = "Nachtwache", Icon = "badge_12", Post = ClubPost.Director },
    };

    /// <summary>
    /// Parameters is JSON within a string, whose quotes a JSON writer has to escape.
    /// </summary>
    private static readonly ChatMessage chatMessage = new()
    {
        Uid = 10_002_345_678,
        Time = 1_766_741_234,
        Version = 4711,
        Text = "今晚八点公会战,大家准时上线! See you at the gate.",
        Parameters = """{"emoji":[12,44]}""",
        MsgType = ChatMsgType.CMT_PlainText,
        Attrib = attrib,
    };

    /// <summary>
    /// The keys are class names such as ClubData, so a second message of one class would throw
    /// here. Attrib is in OnChatEvent twice, in ClubData 30 times and in the ranking 100 times.
    /// </summary>
    public static readonly IReadOnlyDictionary<string, IMessage> ByName = new IMessage[]
    {
        new HandshakeAck { ClientTS = 123_456, ServerTS = 1_766_741_234_567, Token = new string('t', 180), TokenVersion = 4 },
        attrib,
        new OnChatEvent
        {
            EventType = ChatEventType.CE_Publish,
            Uid = 10_002_345_678,
            Sid = 556_677,
            ChatType = ChatType.CT_Group,
            Alias = "Nachtwache",
            Relate = "club:889123",
            ChatMsg = chatMessage,
            Version = 4711,
            Attrib = attrib,
        },
        new ClubData
        {
            Id = 889_123,
            Name = "Nachtwache",
            Icon = "badge_12",
            Notice = "Every evening at eight.",
            Owner = 10_002_345_678,
            Time = 1_700_000_000,
            Type = ClubJoinType.Confirm,
            Meta = [new() { Name = "level", Value = new() { Type = Tavu.Scheme.ValueType.Integer, VInt64 = 12 } }],
            MemberList = Repeat(30, i => new ClubMember
            {
                Uid = 10_000_000_000 + i,
                Post = ClubPost.Member,
                Time = 1_700_000_000 + i,
                LastActiveTime = 1_766_000_000 + i,
                WeekScore = 40 * i,
                HistoryScore = 1000 * i,
                Attrib = attrib,
                Meta = [new() { Name = "donated", Value = new() { Type = Tavu.Scheme.ValueType.Integer, VInt64 = 5 * i } }],
            }),
            EventList = Repeat(20, i => new ClubEvent { Type = ClubEventType.ET_Join, EvTime = i, SrcUid = i, Name = "n" }),
            Summary = new() { ["power"] = 99_000_000, ["wins"] = 312 },
        },
        new ChronoQueryRankReply
        {
            Total = 100_000,
            Entrys = Repeat(100, i => new ChronoRankEntry
            {
                Rank = i + 1,
                Member = $"{10_000_000_000 + i}",
                Score = 1_000_000 - i,
                Attrib = attrib,
            }),
        },
    }.ToDictionary(message => message.GetType().Name);

    /// <summary>
    /// The index starts at 0: the ranking runs from rank 1 with a score of 1,000,000 to rank 100
    /// with 999,901. ToArray makes the elements at once, so no benchmark pays for it.
    /// </summary>
    private static T[] Repeat<T>(int count, Func<int, T> make) => Enumerable.Range(0, count).Select(make).ToArray();
}
