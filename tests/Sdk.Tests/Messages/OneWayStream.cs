/*
 * Supplies test data through a stream that can only be read forward and in small pieces. Code that
 * expects one Read to fill its buffer, or that seeks, fails on it.
 */
namespace Sdk.Tests.Messages;

/// <summary>Like a socket: cannot seek, and gives at most three bytes at a time.</summary>
internal sealed class OneWayStream(byte[] data) : Stream
{
    private int position;

    public override bool CanRead => true;

    public override bool CanSeek => false;

    public override bool CanWrite => false;

    public override long Length => throw new NotSupportedException();

    public override long Position
    {
        get => throw new NotSupportedException();
        set => throw new NotSupportedException();
    }

    /// <summary>
    /// Gives the smallest of three, the count asked for and what is left, and 0 at the end. Seven
    /// bytes read with a count of 5 arrive as 3, 3, 1 and then 0.
    /// </summary>
    public override int Read(byte[] buffer, int offset, int count)
    {
        int read = Math.Min(Math.Min(3, count), data.Length - position);
        Array.Copy(data, position, buffer, offset, read);
        position += read;
        return read;
    }

    public override void Flush()
    {
    }

    public override long Seek(long offset, SeekOrigin origin) => throw new NotSupportedException();

    public override void SetLength(long value) => throw new NotSupportedException();

    public override void Write(byte[] buffer, int offset, int count) => throw new NotSupportedException();
}
