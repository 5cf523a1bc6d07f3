using battlelogic.clientframework;
using Framework.Tests.Core;
using Framework.Tests.Services.Messages;
using zorv.utils;

namespace Framework.Tests.Services;

// Bodies that can't be decompressed leave a stack trace each on the console.
[Collection(StaticSettings.Name)]
public class HostileFrameTests
{
    [Fact]
    public void HostileFramesNeverMoveAReaderBackwards() => ConsoleCapture.Out(() =>
    {
        BattleProtobufEncoder encoder = BattleFrameTests.Encoder(7);
        encoder.CompressSizeLimit = 10;
        BattleProtobufDecoder decoder = BattleFrameTests.Decoder(7);
        decoder.MaxPackageLength = 10000;
        var random = new Random(1);
        byte[] buffer = new byte[300];
        for (int i = 0; i < 2000; i++)
        {
            // Frames with a few wrong bytes get deeper than noise does.
            random.NextBytes(buffer);
            var writer = new ByteBufferWriterBE(buffer);
            encoder.Encode(new Move { Unit = random.Next(), Path = new byte[random.Next(100)] }, writer);
            for (int wrong = random.Next(4); wrong > 0; wrong--)
            {
                buffer[random.Next(writer.Position)] = (byte)random.Next(256);
            }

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
                Assert.True(reader.Position == position || reader.Position >= position + 6);
            }
        }
    });
}
