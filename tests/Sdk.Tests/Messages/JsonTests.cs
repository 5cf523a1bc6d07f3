/*
 * Pins down the JSON that JsonUtils writes and reads for messages and responses. Forms lists exact
 * texts with their objects, and the other tests cover input that is accepted or refused, text that
 * resembles a date, and the Data property of a response, which can raise an error.
 */
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Tavu;
using Tavu.Scheme;

namespace Sdk.Tests.Messages;

public class JsonTests
{
    /// <summary>
    /// 64-bit integers are written as strings, because a reader that keeps numbers as doubles is
    /// exact only up to 2^53 and would round long.MaxValue. 32-bit integers and enums stay numbers,
    /// bytes become Base64 ([1, 2, 3] gives "AQID"), and characters outside ASCII are escaped.
    /// </summary>
    public static TheoryData<string, object> Forms => new()
    {
        { """{"code":0,"error":null,"data":null,"requestID":0}""", new Response<string>() },
        { """{"code":0,"reason":null}""", new CloseMessage() },
        { """{"code":4004,"reason":"\u00fcber"}""", new CloseMessage { Code = 4004, Reason = "über" } },
        { """{"clientTS":"123456"}""", new Handshake { ClientTS = 123456 } },
        { """{"dataType":null,"dataBytes":"AQID"}""", new Message { DataBytes = [1, 2, 3] } },
        { """{"uid":"9223372036854775807","createTime":null}""", new RoleBase { Uid = long.MaxValue } },
        { """{"resId":0,"resNum":0,"resParams":{"5":7}}""", new MailItem { ResParams = new() { [5] = 7 } } },
        { """{"cid":"0","name":null,"icon":null,"post":3}""", new BaseClubInfo { Post = ClubPost.President } },
        { """{"header":null,"path":null,"requestID":1,"data":null}""", new WirePacket { RequestID = 1 } },
    };

    [Theory]
    [MemberData(nameof(Forms))]
    public void ObjectsHaveThisFormAndComeBack(string json, object value)
    {
        Assert.Equal(json, JsonUtils.SerializeObject(value));
        // The object read back is compared through its JSON, so the message classes need no
        // equality of their own.
        Assert.Equal(json, JsonUtils.SerializeObject(JsonUtils.DeserializeObject(json, value.GetType())));
    }

    [Fact]
    public void LongIntegersAreReadFromStringsAndNumbers()
    {
        // A plain number is accepted as well as a string, and the unknown member "other" is
        // ignored.
        Assert.Equal(12, JsonUtils.DeserializeObject<Handshake>("""{"clientTS":12,"other":[]}""")!.ClientTS);
        GetAttribsArgs args = JsonUtils.DeserializeObject<GetAttribsArgs>("""{"uidList":[3,"4"]}""")!;
        Assert.Equal([3, 4], args.UidList!);
        Assert.Equal(
            """["1","-2"]""",
            JObject.Parse(JsonUtils.SerializeObject(new GetAttribsArgs { UidList = [1, -2] }))["uidList"]!.ToString(Formatting.None));
        // Text that is no number, null for a long, and anything after the first object are all
        // refused, but empty text gives null.
        Assert.ThrowsAny<JsonException>(() => JsonUtils.DeserializeObject<Handshake>("""{"clientTS":"soon"}"""));
        Assert.ThrowsAny<JsonException>(() => JsonUtils.DeserializeObject<Handshake>("""{"clientTS":null}"""));
        Assert.ThrowsAny<JsonException>(() => JsonUtils.DeserializeObject<Handshake>("""{"clientTS":1} {}"""));
        Assert.Null(JsonUtils.DeserializeObject<Handshake>(""));
    }

    [Fact]
    public void TextThatLooksLikeADateStaysText()
    {
        const string Date = "2026-12-26T09:30:00+08:00";
        // Json.NET turns such text into a DateTime by default when the target is object, which
        // could lose the original spelling and offset.
        Assert.Equal(Date, JsonUtils.DeserializeObject<Response<object>>($$"""{"data":"{{Date}}"}""")!.RawData);
    }

    [Fact]
    public void DataOfAFailedResponseRaisesUnlessItCame()
    {
        // Data raises only if the code is not 0 and no data came. Code 0 without data gives null,
        // and code 404 with data gives that data.
        Assert.Null(new Response<string>().Data);
        Assert.Equal("d", new Response<string> { Code = 404, RawData = "d" }.Data);
        ServiceException fault = Assert.Throws<ServiceException>(() => new Response<string> { Code = 403, Error = "no" }.Data);
        Assert.Equal((403, "no", "403: no"), (fault.Code, fault.Error, fault.Message));
    }
}
