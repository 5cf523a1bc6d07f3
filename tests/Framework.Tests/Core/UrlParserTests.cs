using nerithbase.zorv.utils;
using zorv.exception;
using zorv.utils;

namespace Framework.Tests.Core;

public class UrlParserTests
{
    [Fact]
    public void AnAddressFallsIntoItsParts()
    {
        var url = UrlParser.Parse("cache://u:p@h1:6379,h2/0?size=1&&Timeout=5");
        Assert.Equal(("cache", "u", "p", "/0", "h1:6379,h2"), (url.Schema, url.UserName, url.Password, url.Path, url.GetHostStr()));
        Assert.Equal([("h1", 6379), ("h2", null)], url.Hosts.Select(host => (host.Ip, host.Port)));
        Assert.Equal(["size=1", "Timeout=5"], url.Options.Select(option => $"{option.Key}={option.Value}"));
        Assert.Equal("5", url.OptionsLower["timeout"]);
    }

    [Theory]
    [InlineData("cache://u:p@h1:6379,h2/0?size=1&Timeout=5", null)]
    [InlineData("x://", null)]
    [InlineData("x://u@h", "x://u:@h")]
    [InlineData("x://h?a=1&&b=", "x://h?a=1&b=")]
    [InlineData("x://h/p?mail=a@b", "x://h/p?mail=a:@b")]
    public void AnAddressCanBeBuiltBack(string uri, string? built) =>
        Assert.Equal(built ?? uri, UrlParser.BuildUrl(UrlParser.Parse(uri)));

    [Theory]
    [InlineData("://h1", "schema error, invalid uri ://h1")]
    [InlineData("h1", "schema error, invalid uri h1")]
    [InlineData("x://h1:1:2", "host and port error, invalid uri x://h1:1:2")]
    [InlineData("x://h1?a=1&A=2", "options duplicate error, invalid uri x://h1?a=1&A=2")]
    [InlineData("x://h1?a", "options parse error, invalid uri x://h1?a")]
    [InlineData("x://u:secret:3@h1", "username and pass error, invalid uri  x://***@h1")]
    [InlineData("x://u:secret@h1:1:2", "host and port error, invalid uri x://***@h1:1:2")]
    [InlineData("x://u:se@cret@h1:1:2", "host and port error, invalid uri x://***@h1:1:2")]
    [InlineData("u:secret@h1", "schema error, invalid uri ***@h1")]
    public void ABadAddressIsReportedWithoutItsPassword(string uri, string message) =>
        Assert.Equal(message, Assert.Throws<Exception>(() => UrlParser.Parse(uri)).Message);

    [Fact]
    public void APortIsANumberAndAnAddressHasSchemaAndHosts()
    {
        Assert.Throws<FormatException>(() => UrlParser.Parse("x://h1:port"));
        Assert.DoesNotContain("cret", Assert.Throws<FormatException>(() => UrlParser.Parse("x://u:se@a:cret@h1")).Message);
        Assert.Equal("url format error",
            Assert.Throws<ArgsException>(() => UrlParser.BuildUrl("", null, null, ["h"], null, null)).Message);
        Assert.Throws<ArgsException>(() => UrlParser.BuildUrl("x", null, null, [], null, null));
        Assert.Equal("x://:p@a,b/c", UrlParser.BuildUrl("x", null, "p", ["a", "b"], "/c", null));
    }

    [Fact]
    public void ARequestPathHasOptions()
    {
        var path = HttpPathParser.Parse("/api/user?id=7&&Name=bob");
        Assert.Equal(("/api/user", "7", "bob"), (path.Path, path.Options["id"], path.Options["Name"]));
        Assert.Equal("/api", HttpPathParser.Parse("/api").Path);
        Assert.Equal("options duplicate error, invalid path /a?id=7&id=8",
            Assert.Throws<Exception>(() => HttpPathParser.Parse("/a?id=7&id=8")).Message);
        Assert.Equal("options parse error, invalid path /a?id",
            Assert.Throws<Exception>(() => HttpPathParser.Parse("/a?id")).Message);
    }
}
