/*
 * Checks the binary log by reading back what it puts on disk. BinLogTarget gathers records in a
 * buffer and writes them as one LZ4 block to the day's .blog file, with its position and length in
 * the .idx file beside it; ReadBlocks walks those entries and Read cuts the blocks into records.
 * Each test has its own folder and a clock that moves only when told, which decides the file names
 * and the pause after a failed write.
 */
using System.Buffers.Binary;
using System.Text;
using K4os.Compression.LZ4;
using Microsoft.Extensions.Time.Testing;
using zorv.binlog;
using zorv.log;
using zorv.utils;

namespace Framework.Tests.Core;

[Collection(StaticSettings.Name)]
public sealed class BinLogTests : IDisposable
{
    private readonly string dir = Directory.CreateTempSubdirectory("binlog").FullName;
    /// <summary>
    /// Noon leaves room for the minutes that a test adds without reaching the next day's files.
    /// </summary>
    private readonly FakeTimeProvider clock = new(new DateTimeOffset(new DateTime(2024, 3, 7, 12, 0, 0, DateTimeKind.Local)));

    public BinLogTests() => TimeUtil.Clock = clock;

    public void Dispose()
    {
        // The clock is static, so the real one has to come back for the tests that follow.
        TimeUtil.Clock = TimeProvider.System;
        Directory.Delete(dir, recursive: true);
    }

    [Fact]
    public void RecordsOfEveryKindComeBackInOrder()
    {
        const int size = 4096;
        var random = new Random(1);
        var written = new List<string>();
        // The second and third runs find files with blocks in them and have to append.
        for (int run = 0; run < 3; run++)
        {
            using var target = new BinLogTarget(size, dir, 0);
            for (int i = 0; i < 300; i++)
            {
                // Texts that compress well, hardly, or not at all, up to and beyond the buffer's size.
                int length = random.Next(10) == 0 ? random.Next(size - 10, size * 3) : random.Next(200);
                string text = string.Create(length, random.Next(3), (chars, kind) =>
                {
                    for (int c = 0; c < chars.Length; c++)
                    {
                        // Zero is left out because it separates records. The last kind takes three
                        // bytes a character in UTF-8, so 199 of them are 597 bytes.
                        chars[c] = (char)(kind == 0 ? 'a' : kind == 1 ? random.Next(1, 128) : random.Next(0x4E00, 0x9FFF));
                    }
                });
                // The two parts make one record with nothing between them.
                target.WriteLog(text[..(length / 2)], text[(length / 2)..]);
                written.Add(text);
                if (random.Next(50) == 0)
                {
                    target.Flush();
                }
            }
        }

        Assert.Equal(written, Read("2024-3-7", size));
    }

    [Fact]
    public void ARecordThatFillsTheBufferIsABlockWithoutTheZeroByte()
    {
        using var target = new BinLogTarget(16, dir, 0);
        target.Flush();
        Assert.Empty(Directory.GetFiles(dir));
        target.WriteLog("");
        target.WriteLog(new string('a', 14));
        target.WriteLog(new string('b', 15));
        // Records and their zero bytes may take 15 of the 16 bytes. The empty record needs 1 and
        // the next one 15, which is 16 together, so the first goes out alone. 15 letters leave no
        // room for a zero and are written at once, without a flush.
        Assert.Equal(["\0", new string('a', 14) + "\0", new string('b', 15)], ReadBlocks("2024-3-7"));
    }

    [Fact]
    public void AFailedWriteKeepsTheRecordsForTheNextAttempt()
    {
        Assert.SkipUnless(OperatingSystem.IsLinux(), "needs a device that is always full");
        using var target = new BinLogTarget(1024, dir, 0);
        target.WriteLog("first");
        target.Flush();
        target.WriteLog("second");

        // An index on a full device: the block itself can be written, its entry can't.
        clock.Advance(TimeSpan.FromDays(1));
        string index = Path.Combine(dir, "2024-3-8.idx");
        File.CreateSymbolicLink(index, "/dev/full");
        Assert.Single(ConsoleCapture.Error(() => Assert.ThrowsAny<IOException>(target.Flush)));
        // The block was written before its entry failed, so it has to be cut off again to keep
        // data and index in step.
        Assert.Equal(0, new FileInfo(Path.Combine(dir, "2024-3-8.blog")).Length);

        File.Delete(index);
        target.WriteLog("third");
        target.Close();
        Assert.Equal(["first"], Read("2024-3-7", 1024));
        // The second record was logged on the 7th, but it goes into the file of the day on which
        // it is written out.
        Assert.Equal(["second", "third"], Read("2024-3-8", 1024));
    }

    [Theory]
    [InlineData(40, 2, 98)]
    [InlineData(200, 0, 100)]
    public void AFullDiskFailsNoLogCallAndWhatIsLostIsCounted(int length, int kept, int lost)
    {
        Assert.SkipUnless(OperatingSystem.IsLinux(), "needs a device that is always full");
        string index = Path.Combine(dir, "2024-3-7.idx");
        File.CreateSymbolicLink(index, "/dev/full");
        using var target = new BinLogTarget(100, dir, 0);
        // A record of 40 takes 41 bytes with its zero, so two fit in 100 and the third forces a
        // write, which fails. A record of 200 never fits, so none is kept.
        string record = new('a', length);
        string[] Log(int count) => ConsoleCapture.Error(() =>
        {
            for (int i = 0; i < count; i++)
            {
                target.WriteLog(record);
            }
        });

        // One attempt for each pause, however much is logged.
        Assert.Contains($"{kept} records wait", Assert.Single(Log(50)));
        clock.Advance(TimeSpan.FromMinutes(1));
        Assert.Single(Log(49));
        File.Delete(index);
        // The disk works again, but the pause isn't over, so this record is dropped without an
        // attempt or a message.
        Assert.Empty(Log(1));

        clock.Advance(TimeSpan.FromMinutes(1));
        // 50 + 49 + 1 = 100 records were logged so far; with 2 of them kept 98 are lost, with none
        // kept all 100.
        string count = $"lost={lost} @desc=binary log records lost ";
        Assert.Equal([count], Log(1));
        target.Close();
        // The waiting records come first, then the count where the gap is, then the record whose
        // call made the attempt.
        Assert.Equal([.. Enumerable.Repeat(record, kept), count, record], Read("2024-3-7", 100));
    }

    [Fact]
    public void APartialIndexEntryIsOverwritten()
    {
        string index = Path.Combine(dir, "2024-3-7.idx");
        // Two whole entries of 16 bytes and half of a third. The new entry starts at 32, the last
        // whole boundary, and ends at 48, with its length at 40.
        File.WriteAllBytes(index, new byte[40]);
        using (var target = new BinLogTarget(1024, dir, 0))
        {
            target.WriteLog("a");
        }

        byte[] bytes = File.ReadAllBytes(index);
        Assert.Equal(48, bytes.Length);
        Assert.NotEqual(0, BinaryPrimitives.ReadInt64LittleEndian(bytes.AsSpan(40)));
    }

    [Fact]
    public void WritersOfOneFolderLeaveEachOtherSBlocksAlone()
    {
        const int count = 500;
        Parallel.For(0, 4, new ParallelOptions { MaxDegreeOfParallelism = 4 }, writer =>
        {
            using var target = new BinLogTarget(64, dir, 0);
            for (int i = 0; i < count; i++)
            {
                target.WriteLog($"{writer} {i}");
            }
        });

        // Blocks of different writers may alternate, but the records of one writer keep their
        // order. A lookup keeps the order of its source, so each group can be compared with 0 to
        // 499.
        ILookup<char, string> records = Read("2024-3-7", 64).ToLookup(record => record[0]);
        Assert.Equal(4, records.Count);
        Assert.All(records, own => Assert.Equal(Enumerable.Range(0, count).Select(i => $"{own.Key} {i}"), own));
    }

    [Fact]
    public void LoggersOfOneFolderShareItsFilesAndLoseNothing()
    {
        string previous = Directory.GetCurrentDirectory();
        // The loggers are given no folder and write to the current one. That is a setting of the
        // whole process, so it is put back even when the test fails, before Dispose deletes the
        // folder.
        Directory.SetCurrentDirectory(dir);
        try
        {
            using var one = new BinLogger { Level = LogLevel.Info };
            using var two = new BinLogger();
            Assert.False(one.IsEnabled(LogLevel.Debug));
            Assert.True(two.IsEnabled(LogLevel.Trace));

            // It has to be thrown to get a stack trace. The explicit void picks the overload for
            // an Action, since a lambda that only throws fits other delegates too.
            Exception error = Record.Exception(void () => throw new InvalidOperationException("not written"))!;
            one.Log(LogLevel.Info, "one ");
            two.Log(LogLevel.Error, "two ", error);
            one.Flush();
            two.Dispose();
            one.Log(LogLevel.Info, "after the files were closed");
            BinLogger.CloseAll();
            one.Log(LogLevel.Error, "while the process ends");
            // Of the exception only the stack is in the record, not the message. The last record
            // is read without a flush after it, so a call after CloseAll has to reach the disk by
            // itself.
            Assert.Equal(
                ["one ", "two " + error.StackTrace, "after the files were closed", "while the process ends"],
                Read("2024-3-7", 4 << 20));
        }
        finally
        {
            Directory.SetCurrentDirectory(previous);
        }
    }

    private List<string> Read(string day, int bufferSize)
    {
        var records = new List<string>();
        foreach (string block in ReadBlocks(day))
        {
            // Joined records end with a zero byte and stay below the buffer's size. Any other
            // block is taken as one long record.
            if (block.EndsWith('\0') && Encoding.UTF8.GetByteCount(block) < bufferSize)
            {
                // The last zero is cut off first, or Split would add an empty record. A block of a
                // lone zero still gives one empty record.
                records.AddRange(block[..^1].Split('\0'));
            }
            else
            {
                records.Add(block);
            }
        }

        return records;
    }

    private List<string> ReadBlocks(string day)
    {
        byte[] data = File.ReadAllBytes(Path.Combine(dir, day + ".blog"));
        byte[] index = File.ReadAllBytes(Path.Combine(dir, day + ".idx"));
        Assert.Equal(0, index.Length % 16);
        var blocks = new List<string>();
        long end = 0L;
        for (int entry = 0; entry < index.Length; entry += 16)
        {
            long position = BinaryPrimitives.ReadInt64LittleEndian(index.AsSpan(entry));
            long length = BinaryPrimitives.ReadInt64LittleEndian(index.AsSpan(entry + 8));
            // Entries have to follow one another without a gap or an overlap, and the last has to
            // end where the data ends.
            Assert.Equal(end, position);
            end = position + length;

            byte[] text = new byte[1 << 20];
            int size = LZ4Codec.Decode(data, (int)position, (int)length, text, 0, text.Length);
            // Decode gives a negative number if the block is broken or its text is longer than the
            // array.
            Assert.True(size > 0);
            blocks.Add(Encoding.UTF8.GetString(text, 0, size));
        }

        Assert.Equal(end, data.Length);
        return blocks;
    }
}
