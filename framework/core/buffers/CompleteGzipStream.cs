namespace zorv.utils;

/// <summary>
/// Makes a decoder fail on gzip data that was cut short, which it would otherwise take for a shorter text.
/// After the last byte comes one that can't begin another gzip member. A decoder that is done stops there;
/// one that takes the byte and asks for more has missed the end of the data.
/// </summary>
internal sealed class CompleteGzipStream(Stream input) : Stream
{
    private const byte EndMark = 0xFF;

    private bool marked;

    public override bool CanRead => true;

    public override bool CanSeek => false;

    public override bool CanWrite => false;

    public override long Length => throw new NotSupportedException();

    public override long Position
    {
        get => throw new NotSupportedException();
        set => throw new NotSupportedException();
    }

    public override int Read(byte[] buffer, int offset, int count) => Read(buffer.AsSpan(offset, count));

    public override int Read(Span<byte> buffer)
    {
        if (marked)
        {
            throw new InvalidDataException("gzip data is cut short");
        }

        int count = input.Read(buffer);
        if (count > 0 || buffer.IsEmpty)
        {
            return count;
        }

        marked = true;
        buffer[0] = EndMark;
        return 1;
    }

    public override void Flush() => throw new NotSupportedException();

    public override long Seek(long offset, SeekOrigin origin) => throw new NotSupportedException();

    public override void SetLength(long value) => throw new NotSupportedException();

    public override void Write(byte[] buffer, int offset, int count) => throw new NotSupportedException();

    protected override void Dispose(bool disposing)
    {
        if (disposing)
        {
            input.Dispose();
        }

        base.Dispose(disposing);
    }
}
