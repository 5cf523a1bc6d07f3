using System.Text;
using K4os.Compression.LZ4;
using zorv.log;
using zorv.utils;

namespace zorv.binlog;

/// <summary>
/// Gathers records in memory and writes them as compressed blocks into the day's files. A record ends with a zero
/// byte, except one too large for the buffer, which is a block by itself.
/// </summary>
/// <remarks>
/// Logging doesn't fail with the files. What is gathered waits for the next attempt, and what finds no room meanwhile is
/// counted. Standard error hears of each failed attempt, the log itself of the count once it can be written again.
/// </remarks>
public class BinLogTarget : ILogTarget, IDisposable
{
    private static readonly TimeSpan retryPause = TimeSpan.FromSeconds(5);

    private readonly object lockObj = new();
    private readonly BinLogFiles files;
    private readonly ByteBufferWriterLE cacheBuffer;
    private readonly byte[] zipBuffer;
    private readonly int bufferSize;
    private int gathered;
    private long lost;
    private long? failedAt;

    /// <param name="bufferSize">How many bytes are gathered before they are written.</param>
    /// <param name="dir">Where the files go.</param>
    /// <param name="cacheCount">Without effect.</param>
    public BinLogTarget(int bufferSize, string dir, int cacheCount)
    {
        this.bufferSize = bufferSize;
        files = new BinLogFiles(dir);
        cacheBuffer = new ByteBufferWriterLE(new byte[bufferSize]);
        zipBuffer = new byte[LZ4Codec.MaximumOutputSize(bufferSize)];
    }

    public void WriteLog(params string[] parts)
    {
        int size = 0;
        foreach (string part in parts)
        {
            size = checked(size + Encoding.UTF8.GetByteCount(part));
        }

        lock (lockObj)
        {
            if (size + 1 >= cacheBuffer.WritableBytes && !TryFlush())
            {
                lost++;
            }
            else if (size + 1 < cacheBuffer.WritableBytes)
            {
                Append(cacheBuffer, parts);
                cacheBuffer.WriteByte(0);
                gathered++;
            }
            else
            {
                WriteOversize(parts, size);
            }
        }
    }

    /// <summary>Writes the gathered records to the files. When that fails they are kept for the next attempt.</summary>
    public void Flush()
    {
        lock (lockObj)
        {
            try
            {
                WriteGathered();
                WriteLostCount();
                failedAt = null;
            }
            catch (Exception e) when (IsFileFailure(e))
            {
                NoteFailure(e);
                throw;
            }
        }
    }

    /// <summary>Writes what is gathered and closes the files; they open again for later records.</summary>
    public void Close()
    {
        lock (lockObj)
        {
            try
            {
                Flush();
            }
            finally
            {
                files.Close();
            }
        }
    }

    public void Dispose() => Close();

    /// <summary>False when the files fail, or have failed a moment ago: each attempt compresses the whole buffer.</summary>
    internal bool TryFlush()
    {
        lock (lockObj)
        {
            if (failedAt is { } time && TimeUtil.Clock.GetElapsedTime(time) < retryPause)
            {
                return false;
            }

            try
            {
                Flush();
                return true;
            }
            catch (Exception e) when (IsFileFailure(e))
            {
                return false;
            }
        }
    }

    // Not only IOException: a file over its size limit or a folder without rights fail in other ways.
    private static bool IsFileFailure(Exception e) => e is not ThreadInterruptedException;

    private static void Append(ByteBufferWriterLE writer, string[] parts)
    {
        foreach (string part in parts)
        {
            BlockByteBuffer free = writer.GetWritableBlock();
            writer.SkipBytes(Encoding.UTF8.GetBytes(part, free.Buffer.AsSpan(free.Offset, free.Length)));
        }
    }

    private void NoteFailure(Exception e)
    {
        failedAt = TimeUtil.Clock.GetTimestamp();
        GuardedLog.Tell($"binary log can't be written, {gathered} records wait and {lost} are lost: {e.Message}");
    }

    private void WriteGathered()
    {
        if (gathered > 0)
        {
            WriteBlock(cacheBuffer, zipBuffer);
            cacheBuffer.ResetPosition(0);
            gathered = 0;
        }
    }

    private void WriteLostCount()
    {
        if (lost > 0)
        {
            string record = $"lost={lost} {LogStubDefault.DESC}=binary log records lost ";
            WriteAlone([record], record.Length);
            lost = 0;
            GuardedLog.Tell(record);
        }
    }

    private void WriteOversize(string[] parts, int size)
    {
        try
        {
            WriteAlone(parts, size);
        }
        catch (Exception e) when (IsFileFailure(e))
        {
            lost++;
            NoteFailure(e);
        }
    }

    private void WriteAlone(string[] parts, int size)
    {
        var record = new ByteBufferWriterLE(new byte[size + 1]);
        Append(record, parts);
        if (size + 1 < bufferSize)
        {
            record.WriteByte(0);
        }

        WriteBlock(record, new byte[LZ4Codec.MaximumOutputSize(record.Position)]);
    }

    private void WriteBlock(ByteBufferWriterLE records, byte[] target)
    {
        BlockByteBuffer block = records.GetDataBlock();
        int length = LZ4Codec.Encode(block.Buffer, block.Offset, block.Length, target, 0, target.Length);
        files.Append(target.AsSpan(0, length));
    }
}
