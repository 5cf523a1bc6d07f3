namespace Tavu.ProtocolBuffers;

/// <summary>Reads another stream forward and counts the bytes; disposing it disposes that stream.</summary>
public class PositionStream(Stream baseStream) : Stream
{
    private const int SkipBufferSize = 10000;

    private readonly Stream stream = baseStream;

    public int BytesRead { get; private set; }

    public override bool CanRead => true;

    public override bool CanSeek => false;

    public override bool CanWrite => false;

    public override long Length => stream.Length;

    public override long Position
    {
        get => BytesRead;
        set => throw new NotImplementedException();
    }

    public override void Flush() => throw new NotImplementedException();

    /// <summary>On a stream that cannot seek, only a move forward from the current position is possible.</summary>
    public override long Seek(long offset, SeekOrigin origin)
    {
        if (stream.CanSeek)
        {
            return stream.Seek(offset, origin);
        }

        if (offset < 0 || origin != SeekOrigin.Current)
        {
            throw new NotImplementedException();
        }

        byte[] buffer = new byte[Math.Min(offset, SkipBufferSize)];
        long end = BytesRead + offset;
        while (BytesRead < end)
        {
            int read = stream.Read(buffer, 0, (int)Math.Min(end - BytesRead, buffer.Length));
            if (read == 0)
            {
                break;
            }

            BytesRead += read;
        }

        return BytesRead;
    }

    public override void SetLength(long value) => throw new NotImplementedException();

    public override int Read(byte[] buffer, int offset, int count)
    {
        int read = stream.Read(buffer, offset, count);
        BytesRead += read;
        return read;
    }

    public override int ReadByte()
    {
        BytesRead++;
        return stream.ReadByte();
    }

    public override void Write(byte[] buffer, int offset, int count) => throw new NotImplementedException();

    protected override void Dispose(bool disposing)
    {
        if (disposing)
        {
            stream.Dispose();
        }

        base.Dispose(disposing);
    }
}
