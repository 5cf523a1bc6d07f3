/*
 * Fixes the exact text that the parameter builders make, down to spaces and the order of members.
 * Objects write every value as a string with ", " between members, while arrays use a bare comma.
 * The tests also cover awkward characters, missing keys and values, and which misuse raises an
 * exception.
 */
using System.Text.Json;
using static QXSDKHelper;

namespace App.Tests.PublisherSdk;

public sealed class ParameterTextTests
{
    [Fact]
    public void ObjectsHaveTheFormThatTheSdkKnows()
    {
        string inner = QXJsonParam.Builder().put("title", "提示 \"x\" 😀").toJson();
        // Putting "n" again replaces its value but keeps its place, so -5 still stands before
        // param. The inner object goes in as text, so its quotes are escaped a second time.
        string text = QXJsonParam.Builder().put("n", 1).put("param", inner).put("n", -5).toJson();

        Assert.Equal("""{"n":"-5", "param":"{\"title\":\"提示 \\\"x\\\" 😀\"}"}""", text);
        Assert.Equal("{}", QXJsonParam.Builder().toJson());
        Assert.Equal("""{"adType":"0"}""", new QXSDKAdInfo().toJson());
        // Null members are left out, and the order is the type's own, not that of the initialiser.
        Assert.Equal(
            """{"title":"t", "linkUrl":"l", "platform":"3", "type":"0"}""",
            new QXSDKShareContent { LinkUrl = "l", Title = "t", Desc = null, Platform = QXSDKSharePlatform.Platform_Wechat_timeline }
                .toJson());
    }

    [Fact]
    public void EveryTextSurvivesAStrictReader()
    {
        // These are the first 592 characters, with all control characters, the quote and the
        // backslash among them, followed by one that needs a surrogate pair.
        string all = string.Concat(Enumerable.Range(0, 0x250).Select(c => (char)c)) + "中😀";
        using var read = JsonDocument.Parse(QXJsonParam.Builder().put(all, all).put("", "a").put(null, "b").toJson());

        JsonProperty[] members = [.. read.RootElement.EnumerateObject()];
        Assert.Equal((all, all), (members[0].Name, members[0].Value.GetString()));
        // An empty or null key is replaced by a new GUID, so the two entries don't collide.
        Assert.All(members[1..], m => Assert.True(Guid.TryParseExact(m.Name, "D", out _)));
        Assert.Equal(["a", "b"], members[1..].Select(m => m.Value.GetString()));
    }

    [Fact]
    public void ArrayItemsStandAsTheyAreUnlessThatBreaksTheJson()
    {
        // An array without items gives empty text, not "[]".
        Assert.Equal("", QXArrayParam.Builder().toJson());
        Assert.Equal("""["a","b"]""", QXArrayParam.Builder().put("a").put("b").toJson());
        // Text that is escaped already stays as it is, but bare quotes, a lone backslash and a
        // real line break are escaped, and null becomes "". The last item would read as two items
        // if it were left alone.
        Assert.Equal(
            """["escaped \"already\"","\"raw\"","a\nb","\\","","\", \""]""",
            QXArrayParam.Builder()
                .put("""escaped \"already\" """.Trim()).put("\"raw\"").put("a\nb").put("\\").put(null).put("\", \"").toJson());
    }

    [Fact]
    public void BuildersRefuseMisuse()
    {
        Dictionary<string, string> first = QXParam.Builder().put("k", "v").toDictionary()!;
        // Here a repeated key raises an exception, unlike in QXJsonParam, where the later value
        // wins.
        Assert.Throws<ArgumentException>(() => QXParam.Builder().put("k", "1").put("k", "2"));
        Assert.Equal([new("k", "v")], first);

        // An object made with new instead of Builder() has no store: reading it gives null, and
        // adding to it raises an exception.
        Assert.Null(new QXParam().toDictionary());
        Assert.Throws<InvalidOperationException>(() => new QXParam().put("k", "v"));
        Assert.Throws<InvalidOperationException>(() => new QXArrayParam().toJson());
        Assert.Throws<InvalidOperationException>(() => QXJsonParam.Builder().put("k", null).toJson());
    }
}
