/*
 * Shows that a long run of reads which complete at once does not keep the caller of ReceiveAsync
 * busy. Line serves prepared frames from memory and notes how far the thread holding its lock has
 * read. The test starts the receive inside that lock, so it can tell the caller's reads from later
 * ones.
 */
using System.Net.WebSockets;
using Engine.Net;

namespace Sdk.Tests.Net;

public sealed class ReadToEndStreamTests
{
    [Fact]
    public async Task AFloodOfControlFramesLeavesTheOwnersThread()
    {
        // 8A 00 is an empty pong, which a receive consumes without returning. After 500,000 of
        // them, 81 01 and 'a' form the one text message that ends it.
        byte[] frames = [.. Enumerable.Repeat<byte[]>([0x8A, 0x00], 500_000).SelectMany(pong => pong), 0x81, 0x01, (byte)'a'];
        var line = new Line(frames);
        using var socket = WebSocket.CreateFromStream(new ReadToEndStream(line), new WebSocketCreationOptions());
        Task<WebSocketReceiveResult> receiving;
        lock (line.Owner)
        {
            receiving = socket.ReceiveAsync(new byte[10], default);
        }

        Assert.Equal(1, (await receiving).Count);
        Assert.InRange(line.ReadByOwner, 0, frames.Length / 2);
    }

    /// <summary>A peer that is always ahead: every read completes at once.</summary>
    private sealed class Line(byte[] frames) : MemoryStream(frames)
    {
        public Lock Owner { get; } = new();

        public long ReadByOwner { get; private set; }

        public override ValueTask<int> ReadAsync(Memory<byte> buffer, CancellationToken cancellationToken = default)
        {
            // Keeps the position of the last read begun under the lock. Reads from other threads
            // leave it unchanged.
            ReadByOwner = Owner.IsHeldByCurrentThread ? Position : ReadByOwner;
            return base.ReadAsync(buffer, cancellationToken);
        }
    }
}
