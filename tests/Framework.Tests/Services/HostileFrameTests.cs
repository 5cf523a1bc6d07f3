/*
 * Feeds damaged or extremely compressed input to the battle frame decoder and the log text
 * decoder, and checks what it costs and where the reader ends up. Costs are measured as bytes
 * allocated by the current thread, so they cover only decoding done on the test's own thread. Real
 * encoders supply the input where a frame has to be valid or nearly so.
 */
using battlelogic.clientframework;
using Framework.Tests.Core;
using Framework.Tests.Services.Messages;
using zorv.codec;
using zorv.utils;

namespace Framework.Tests.Services;

// Bodies that can't be decompressed leave a stack trace each on the console.
[Collection(StaticSettings.Name)]
public class HostileFrameTests
{
    [Theory]
    [InlineData(0)]
    [InlineData(30)]
    public void ASmallCompressedFrameCostsLittle(int bodyLength) => ConsoleCapture.Out(() =>
    {
        // The header takes six bytes. The fourth holds the whole length, so a body of 30 gives 36,
        // and the last two hold 7, the id that the decoder is made for. A body of 0xFF bytes can't
        // be decompressed.
        byte[] frame = [0x80, 0, 0, (byte)(6 + bodyLength), 0, 7, .. Enumerable.Repeat((byte)0xFF, bodyLength)];
        BattleProtobufDecoder decoder = BattleFrameTests.Decoder(7);
        Exception? Decode() => Record.Exception(() => decoder.Decode(new ByteBufferReaderBE(frame)));
        // This first call also keeps one-time allocations out of the measurement below.
        Assert.Equal(bodyLength == 0, Decode() is null);
        long before = GC.GetAllocatedBytesForCurrentThread();
        Decode();
        // A decoder that reserved room for the largest package on every small frame would exceed
        // this.
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, decoder.MaxPackageLength / 4);
    });

    [Fact]
    public void ABodyThatShrankAsFarAsItCanStillFits()
    {
        BattleProtobufEncoder encoder = new(new() { [typeof(Move)] = new ProtobufNetSchema(7, typeof(Move), null) }, new(1 << 16, 1))
        {
            CompressSizeLimit = 1,
        };
        byte[] buffer = new byte[4 << 20];
        var writer = new ByteBufferWriterBE(buffer);
        encoder.Encode(new Move { Path = new byte[4_000_000] }, writer);
        // At most 16000 bytes for a path of 4000000, so the decoder has to accept growth of 250
        // times and more.
        Assert.InRange(writer.Position, 0, 4_000_000 / 250);
        Assert.Equal(4_000_000, ((Move)BattleFrameTests.Decoder(7).Decode(new ByteBufferReaderBE(buffer))!).Path.Length);
    }

    [Fact]
    public void ALogTextIsNotInflatedWithoutEnd()
    {
        byte[] mebibyte = new LogMsgEncoder().Encode(new string('a', 1 << 20));
        // Joins complete compressed texts end to end; the decoder reads them as one, so 16 copies
        // give 16777216 characters.
        byte[] Members(int count) => [.. Enumerable.Repeat(mebibyte, count).SelectMany(member => member)];
        Assert.Equal(16 << 20, new LogMsgDecoder().Decode(Members(16)).Length);
        long before = GC.GetAllocatedBytesForCurrentThread();
        // 100 copies would give 100 MiB of text. The decoder must give up on the way, within the
        // 64 MiB checked below.
        Assert.Throws<InvalidDataException>(() => new LogMsgDecoder().Decode(Members(100)));
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 64 << 20);
    }

    [Fact]
    public void HostileFramesNeverMoveAReaderBackwards() => ConsoleCapture.Out(() =>
    {
        BattleProtobufEncoder encoder = BattleFrameTests.Encoder(7);
        encoder.CompressSizeLimit = 10;
        BattleProtobufDecoder decoder = BattleFrameTests.Decoder(7);
        decoder.MaxPackageLength = 10000;
        // The fixed seed makes each run try the same frames.
        var random = new Random(1);
        byte[] buffer = new byte[300];
        for (int i = 0; i < 2000; i++)
        {
            // Frames with a few wrong bytes get deeper than noise does.
            random.NextBytes(buffer);
            var writer = new ByteBufferWriterBE(buffer);
            encoder.Encode(new Move { Unit = random.Next(), Path = new byte[random.Next(100)] }, writer);
            // Spoils up to three bytes; with none, the frame stays valid.
            for (int wrong = random.Next(4); wrong > 0; wrong--)
            {
                buffer[random.Next(writer.Position)] = (byte)random.Next(256);
            }

            // The reader covers the whole buffer, so after the frame the loop reads on into the
            // noise behind it.
            var reader = new ByteBufferReaderBE(buffer);
            int position = 0;
            try
            {
                while (decoder.Decode(reader) is not null)
                {
                    Assert.True(reader.Position >= position + 6);
                    position = reader.Position;
                }
            }
            catch (Exception e) when (e is not Xunit.Sdk.XunitException)
            {
                // After a failure the reader stands where the frame began or at least a header
                // further on. The filter lets failed assertions through, which would otherwise be
                // swallowed here.
                Assert.True(reader.Position == position || reader.Position >= position + 6);
            }
        }
    });
}
