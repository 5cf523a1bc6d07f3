/*
 * Checks FileModifyWatch on a real temporary directory: matching writes are reported with their
 * full path, a handler that throws does not end the watch, and a stopped object can be started
 * again. The handler passes each path to the test thread through a blocking collection.
 */
using System.Collections.Concurrent;
using nerithbase.zorv.utils;

namespace Framework.Tests.Core;

// A relative path needs the working directory to stay.
[Collection(StaticSettings.Name)]
public class FileModifyWatchTests
{
    [Fact]
    public void WritesAreReportedEvenAfterAHandlerHasFailed()
    {
        string dir = Directory.CreateTempSubdirectory("watch").FullName;
        var watch = new FileModifyWatch();
        try
        {
            // The second round uses the same object after a stop.
            for (int round = 0; round < 2; round++)
            {
                var changes = new BlockingCollection<string>();
                // The directory is given as a relative path, yet the reported one must be
                // absolute.
                watch.Watch(Path.GetRelativePath(".", dir), "*.txt", path =>
                {
                    changes.Add(path);
                    throw new IOException("handler");
                });
                foreach (string name in new[] { "a.txt", "b.txt" })
                {
                    File.WriteAllText(Path.Combine(dir, "x.log"), "x");
                    File.WriteAllText(Path.Combine(dir, name), round.ToString());
                    string? change;
                    // One write can raise several events, so repeats for the previous file are
                    // skipped until the expected name comes.
                    do
                    {
                        Assert.True(changes.TryTake(out change, TimeSpan.FromSeconds(30)));
                    }
                    while (Path.GetFileName(change) != name);
                    Assert.Equal(Path.Combine(dir, name), change);
                }

                watch.Stop();
            }

            Assert.ThrowsAny<ArgumentException>(() => watch.Watch(Path.Combine(dir, "none"), "*", _ => { }));
        }
        finally
        {
            // Stop must tolerate a second call, since the rounds have normally stopped the watch
            // already.
            watch.Stop();
            Directory.Delete(dir, recursive: true);
        }
    }
}
