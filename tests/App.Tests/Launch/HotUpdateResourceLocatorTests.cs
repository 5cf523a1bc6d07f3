/*
 * Checks whether a HotUpdateResourceLocator answers from its remote locator or falls back to its
 * list of packaged ones. The tests build it from Known stubs, whose answer is fixed whatever the
 * key or type, and then read the result of Locate and PinnedCount. A lookup counts as pinned when
 * the remote locator knows the key but its answer is not wholly remote.
 */
using System.Diagnostics.CodeAnalysis;
using Engine;
using Engine.Assets;

namespace App.Tests.Launch;

public sealed class HotUpdateResourceLocatorTests
{
    private const string Cdn = "https://cdn.example/a.bundle", Local = "/app/a.bundle", None = "";

    /// <summary>A location is written as its own id and, after ">", those of its dependencies.</summary>
    [Theory]
    [InlineData("asset>https://x,http://y", true)]
    [InlineData("asset>https://x,/local", false)]
    [InlineData("asset>HTTP://x", false)]
    [InlineData("https://asset>/local", false)]
    [InlineData("https://asset", true)]
    [InlineData("/asset", false)]
    [InlineData("asset>https://x;/asset", false)]
    [InlineData(None, false)]
    public void OnlyAWhollyRemoteAnswerIsTakenFromTheNetwork(string remote, bool isTaken)
    {
        ResourceLocation fallback = new(Local);
        // "first" doesn't know the key and "third" would give another location, so a right
        // fallback can only come from "second".
        var locator = new HotUpdateResourceLocator(
            new Known("remote", Parse(remote)),
            [new Known("first", null), new Known("second", [fallback]), new Known("third", [new(Cdn)])]);

        Assert.True(locator.Locate("key", typeof(ByteAsset), out IReadOnlyList<ResourceLocation>? found));
        Assert.Equal(!isTaken, found.SequenceEqual([fallback]));
        Assert.Equal(isTaken ? 0 : 1, locator.PinnedCount);
    }

    [Fact]
    public void LookupsThatFallBackAreAllCountedAndSomeLogged()
    {
        var locator = new HotUpdateResourceLocator(new Known("remote", [new(Local)]), []);
        List<string> warnings = [];
        void Note(ConsoleMessage message) => warnings.Add(message.Text);
        EngineConsole.Written += Note;
        for (int i = 0; i < 21; i++)
        {
            // With no packaged locator the lookup fails, yet it still counts as pinned because the
            // remote one knew the key.
            Assert.False(locator.Locate($"key {i}", typeof(ByteAsset), out IReadOnlyList<ResourceLocation>? found));
            Assert.Null(found);
        }

        EngineConsole.Written -= Note;
        // 21 lookups are counted but only 20 logged, so the last warning is that of key 19 and key
        // 20 leaves none.
        Assert.Equal((21, 20), (locator.PinnedCount, warnings.Count));
        Assert.Equal("[热更] key 依赖包内 bundle, 未走热更: key 19", warnings[^1]);
    }

    [Fact]
    public void AKeyThatTheNetworkDoesntKnowIsNotCounted()
    {
        var locator = new HotUpdateResourceLocator(new Known("remote", null), [new Known("packaged", [new(Local)])]);
        Assert.True(locator.Locate("key", typeof(ByteAsset), out _));
        Assert.Equal(0, locator.PinnedCount);
        Assert.Equal(["remote's key"], locator.Keys);
    }

    private static ResourceLocation[] Parse(string locations) =>
    [
        .. from location in locations.Split(';', StringSplitOptions.RemoveEmptyEntries)
           let parts = location.Split('>')
           let dependencies = parts.Skip(1).SelectMany(p => p.Split(','))
           select new ResourceLocation(parts[0], [.. dependencies.Select(d => new ResourceLocation(d))]),
    ];

    private sealed class Known(string id, IReadOnlyList<ResourceLocation>? answer) : IResourceLocator
    {
        public string LocatorId => id;

        public IEnumerable<object> Keys => [$"{id}'s key"];

        public bool Locate(object key, Type type, [NotNullWhen(true)] out IReadOnlyList<ResourceLocation>? locations) =>
            (locations = answer) != null;
    }
}
