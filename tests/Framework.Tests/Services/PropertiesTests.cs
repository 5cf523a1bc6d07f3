/*
 * Checks how configuration text becomes properties. LoadProperties splits lines into raw pairs,
 * ResolvePlaceHolder replaces each ${key} by its value, and LoadPropertiesFromFile does both for a
 * file and for those it names under app.cfgs. The file tests write to a temporary folder that is
 * deleted at the end.
 */
using zorv.config;

namespace Framework.Tests.Services;

public class PropertiesTests
{
    [Fact]
    public void PlaceholdersAreResolvedFromTheInsideOut()
    {
        const string text =
            "  # a comment\r\n a=a\r\n b = b \r\n\r\n\tabc=123${a}   \r\n abc1=${abc}\r\n abc2=0${abc}\r\n abc3=${abc}0\r\n"
            + "abc4=0${abc}0\r\n abc5=${${a}${b}c}\r\n abc6=0${${a}bc}12\r\n empty =\r\n two=x=#y";
        Dictionary<string, string> raw = PropertiesLoader.LoadProperties(text);
        Assert.Equal("123${a}", raw["abc"]);
        // Inner placeholders are replaced first: for abc5, ${${a}${b}c} becomes ${abc} and then
        // 123a. For abc6, 0${${a}bc}12 becomes 0${abc}12 and then 0123a12.
        Dictionary<string, string> resolved = PropertiesLoader.ResolvePlaceHolder(raw);
        // The order of the text is kept, and a line is split at its first equals sign only, so two
        // keeps x=#y.
        Assert.Equal(
            [
                ("a", "a"), ("b", "b"), ("abc", "123a"), ("abc1", "123a"), ("abc2", "0123a"), ("abc3", "123a0"),
                ("abc4", "0123a0"), ("abc5", "123a"), ("abc6", "0123a12"), ("empty", ""), ("two", "x=#y"),
            ],
            resolved.Select(entry => (entry.Key, entry.Value)));
    }

    /// <summary>
    /// A line without a key or an equals sign is quoted untrimmed. In the cycle of a and b only
    /// those two are reported, since c could be resolved.
    /// </summary>
    [Theory]
    [InlineData("=1", "configure line format error:missing char = [=1]")]
    [InlineData("a=1\n text\r", "configure line format error:missing char = [ text\r]")]
    [InlineData("a=1\na = 2", "duplicate property key [a=2]")]
    [InlineData("a=${b", "place holder format error [a:${b]")]
    [InlineData("a=${b}\nb=${a}\nc=1", "properties parse failed, unresolve properties : a,b,")]
    [InlineData("a=${none}", "properties parse failed, unresolve properties : a,")]
    public void AFaultyTextIsRefused(string text, string message) =>
        Assert.Equal(
            message,
            Assert.Throws<Exception>(
                () => PropertiesLoader.ResolvePlaceHolder(PropertiesLoader.LoadProperties(text))).Message);

    [Fact]
    public void AFileBringsOthersAlongAndOverridesWin()
    {
        DirectoryInfo folder = Directory.CreateTempSubdirectory();
        try
        {
            string Write(string name, string text)
            {
                string path = Path.Combine(folder.FullName, name);
                File.WriteAllText(path, text);
                return path;
            }

            string more = Write("more.cfg", "host=${name}.example\nname=files");
            // The doubled braces write ${host} literally, while {more} inserts the path of the
            // second file.
            string main = Write("main.cfg", $"url=https://${{host}}/\napp.cfgs= {more} ");
            Assert.Equal("https://files.example/", PropertiesLoader.LoadPropertiesFromFile(main, null).Get("url"));
            // The override replaces name from the file, and its own placeholder is resolved too:
            // host becomes ${name}.example, then ${short}.example, then x.example.
            var overrides = new Properties(new Dictionary<string, string> { ["name"] = "${short}", ["short"] = "x" });
            Assert.Equal("https://x.example/", PropertiesLoader.LoadPropertiesFromFile(main, overrides).Get("url"));

            // Unlike an override, a key that occurs in two files is an error, and the message
            // names both files.
            string twice = Write("twice.cfg", $"name=1\napp.cfgs={more}");
            Assert.Equal(
                $"config file load failed, duplicate config key [{twice},{more}:name]",
                Assert.Throws<Exception>(() => PropertiesLoader.LoadPropertiesFromFile(twice, null)).Message);
        }
        finally
        {
            folder.Delete(recursive: true);
        }
    }

    [Fact]
    public void ABaseIsLookedUpButNotPartOfTheResult()
    {
        var bases = new Dictionary<string, string> { ["a"] = "1", ["b"] = "2" };
        var raw = new Dictionary<string, string> { ["c"] = "${a}${b}" };
        // a and b serve to build "12" but don't appear in the result.
        Assert.Equal([new("c", "12")], PropertiesLoader.ResolvePlaceHolder(raw, bases));

        var compound = new PropertiesCompound(
            new Properties(raw), new Properties(bases), new Properties(new Dictionary<string, string> { ["a"] = "9" }));
        // Four entries hold three different keys. For a, the earlier source wins over the later 9.
        Assert.Equal((3, "1", null), (compound.Count, compound.Get("a"), compound.Get("none")));
    }
}
