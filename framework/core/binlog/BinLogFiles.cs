using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;
using zorv.utils;

namespace zorv.binlog;

/// <summary>
/// The pair of files of one local calendar day: blocks back to back in the data file, and for each block its position
/// and length in the index file.
/// </summary>
internal sealed class BinLogFiles(string dir)
{
    private const int EntrySize = 16;

    private FileStream? outputFile;
    private FileStream? outputFileIdx;
    private long outputFileDay;

    public void Append(ReadOnlySpan<byte> block)
    {
        using Mutex turn = WaitForTurn();
        try
        {
            AppendAlone(block);
        }
        finally
        {
            turn.ReleaseMutex();
        }
    }

    public void Close()
    {
        (FileStream? data, FileStream? index) = (outputFile, outputFileIdx);
        (outputFile, outputFileIdx) = (null, null);
        data?.Dispose();
        index?.Dispose();
    }

    // Other targets and processes may write to the same files.
    private Mutex WaitForTurn()
    {
        // Some systems know one folder in upper and lower case.
        string folder = Path.TrimEndingDirectorySeparator(Path.GetFullPath(dir)).ToUpperInvariant();
        string name = "nerithbase.binlog." + Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(folder)));
        var turn = new Mutex(name, new NamedWaitHandleOptions { CurrentSessionOnly = false });
        try
        {
            turn.WaitOne();
        }
        catch (AbandonedMutexException)
        {
            // Its owner ended in the middle of a block. No index entry names it, and ours goes behind it.
        }

        return turn;
    }

    private void AppendAlone(ReadOnlySpan<byte> block)
    {
        OpenDay(TimeUtil.Now);
        long position = outputFile!.Length;

        // An entry that was cut off is overwritten.
        long entryPosition = outputFileIdx!.Length / EntrySize * EntrySize;
        Span<byte> entry = stackalloc byte[EntrySize];
        BinaryPrimitives.WriteInt64LittleEndian(entry, position);
        BinaryPrimitives.WriteInt64LittleEndian(entry[8..], block.Length);

        try
        {
            outputFile.Position = position;
            outputFile.Write(block);
            outputFileIdx.Position = entryPosition;
            outputFileIdx.Write(entry);
        }
        catch
        {
            TakeBack(position);
            throw;
        }
    }

    private void OpenDay(DateTime now)
    {
        long day = now.Ticks / TimeSpan.TicksPerDay;
        if (outputFile is not null && day == outputFileDay)
        {
            return;
        }

        Close();

        string name = Path.Combine(dir, $"{now.Year}-{now.Month}-{now.Day}");
        FileStream data = Open(name + ".blog");
        try
        {
            outputFileIdx = Open(name + ".idx");
        }
        catch
        {
            data.Dispose();
            throw;
        }

        outputFile = data;
        outputFileDay = day;
    }

    // Without a buffer of their own: a block is in the file as soon as it is written.
    private static FileStream Open(string path) =>
        new(path, FileMode.OpenOrCreate, FileAccess.Write, FileShare.ReadWrite, bufferSize: 0);

    // The records of a failed block are written again later, so its part in the data file must go.
    private void TakeBack(long position)
    {
        try
        {
            outputFile!.SetLength(position);
        }
        catch (IOException)
        {
            // The file keeps bytes that no index entry names; the first error tells the caller why.
        }

        Close();
    }
}
