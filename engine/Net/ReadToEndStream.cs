namespace Engine.Net;

/// <summary>
/// Ignores write errors, so that a lost connection is reported only by a read, after all data received before the loss. The
/// class library's WebSocket answers pings while it reads, and would drop unread data when that write fails.
/// </summary>
internal sealed class ReadToEndStream(Stream connection) : Stream
{
    private const int MostReadsInARow = 1024;

    private int readsInARow;

    public override bool CanRead => true;

    public override bool CanWrite => true;

    public override bool CanSeek => false;

    public override long Length => throw new NotSupportedException();

    public override long Position
    {
        get => throw new NotSupportedException();
        set => throw new NotSupportedException();
    }

    public override ValueTask<int> ReadAsync(Memory<byte> buffer, CancellationToken cancellationToken = default)
    {
        // The WebSocket doesn't return for pings and pongs: a flood of them would hold the owner's thread while it lasts.
        if (readsInARow == MostReadsInARow)
        {
            readsInARow = 0;
            return ReadOnWorker(buffer, cancellationToken);
        }

        ValueTask<int> read = connection.ReadAsync(buffer, cancellationToken);
        readsInARow = read.IsCompleted ? readsInARow + 1 : 0;
        return read;
    }

    public override async ValueTask WriteAsync(ReadOnlyMemory<byte> buffer, CancellationToken cancellationToken = default)
    {
        try
        {
            await connection.WriteAsync(buffer, cancellationToken).ConfigureAwait(false);
        }
        catch (IOException)
        {
            // The connection is lost; the next read reports it.
        }
    }

    public override Task FlushAsync(CancellationToken cancellationToken) => connection.FlushAsync(cancellationToken);

    public override void Flush() => connection.Flush();

    public override int Read(byte[] buffer, int offset, int count) => connection.Read(buffer, offset, count);

    public override void Write(byte[] buffer, int offset, int count) => connection.Write(buffer, offset, count);

    public override long Seek(long offset, SeekOrigin origin) => throw new NotSupportedException();

    public override void SetLength(long value) => throw new NotSupportedException();

    protected override void Dispose(bool disposing)
    {
        if (disposing)
        {
            connection.Dispose();
        }

        base.Dispose(disposing);
    }

    private async ValueTask<int> ReadOnWorker(Memory<byte> buffer, CancellationToken cancellationToken)
    {
        await Task.CompletedTask.ConfigureAwait(ConfigureAwaitOptions.ForceYielding);
        return await connection.ReadAsync(buffer, cancellationToken).ConfigureAwait(false);
    }
}
