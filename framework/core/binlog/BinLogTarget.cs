using System.Text;
using K4os.Compression.LZ4;
using zorv.log;
using zorv.utils;

namespace zorv.binlog;

/// <summary>
/// Gathers records in memory and writes them as compressed blocks into the day's files. A record ends with a zero
/// byte, except one too large for the buffer, which is a block by itself.
/// </summary>
public class BinLogTarget : ILogTarget, IDisposable
{
    private readonly object lockObj = new();
    private readonly BinLogFiles files;
    private readonly ByteBufferWriterLE cacheBuffer;
    private readonly byte[] zipBuffer;

    /// <param name="bufferSize">How many bytes are gathered before they are written.</param>
    /// <param name="dir">Where the files go.</param>
    /// <param name="cacheCount">Without effect.</param>
    public BinLogTarget(int bufferSize, string dir, int cacheCount)
    {
        files = new BinLogFiles(dir);
        cacheBuffer = new ByteBufferWriterLE(new byte[bufferSize]);
        zipBuffer = new byte[LZ4Codec.MaximumOutputSize(bufferSize)];
    }

    public void WriteLog(params string[] parts)
    {
        var size = 0;
        foreach (var part in parts)
            size = checked(size + Encoding.UTF8.GetByteCount(part));

        lock (lockObj)
        {
            if (size + 1 >= cacheBuffer.WritableBytes)
                Flush();
            if (size + 1 < cacheBuffer.WritableBytes)
            {
                Append(cacheBuffer, parts);
                cacheBuffer.WriteByte(0);
                return;
            }

            var record = new ByteBufferWriterLE(new byte[size]);
            Append(record, parts);
            WriteBlock(record, new byte[LZ4Codec.MaximumOutputSize(size)]);
        }
    }

    /// <summary>Writes the gathered records to the files. When that fails they are kept for the next attempt.</summary>
    public void Flush()
    {
        lock (lockObj)
        {
            if (cacheBuffer.Position == 0)
                return;
            WriteBlock(cacheBuffer, zipBuffer);
            cacheBuffer.ResetPosition(0);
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

    private static void Append(ByteBufferWriterLE writer, string[] parts)
    {
        foreach (var part in parts)
        {
            var free = writer.GetWritableBlock();
            writer.SkipBytes(Encoding.UTF8.GetBytes(part, free.Buffer.AsSpan(free.Offset, free.Length)));
        }
    }

    private void WriteBlock(ByteBufferWriterLE records, byte[] target)
    {
        var block = records.GetDataBlock();
        var length = LZ4Codec.Encode(block.Buffer, block.Offset, block.Length, target, 0, target.Length);
        files.Append(target.AsSpan(0, length));
    }
}
