/*
 * Compresses data and restores it through the array and the stream forms, and checks which part of
 * the input each form reads.
 */
using zorv.utils;

namespace Framework.Tests.Core;

public class GzipTests
{
    public static TheoryData<byte[]> Contents
    {
        get
        {
            byte[] random = new byte[3000];
            new Random(4).NextBytes(random);
            return new TheoryData<byte[]>(Array.Empty<byte>(), new byte[1], new byte[5000], random);
        }
    }

    [Theory]
    [MemberData(nameof(Contents))]
    public void DataComesBackWholeOrNotAtAll(byte[] content)
    {
        // The bytes 1 and 2 lie outside the given offset and length and must not reach the result.
        byte[] zipped = GzipUtils.EnCompress([1, .. content, 2], 1, content.Length);
        Assert.Equal(content, GzipUtils.DeCompress([1, .. zipped, 2], 1, zipped.Length));

        var source = new MemoryStream(content);
        // Compression takes the whole stream even when it stands at its end, while decompression
        // starts at the position.
        source.Seek(0, SeekOrigin.End);
        Assert.Equal(zipped, GzipUtils.EnCompress(source));

        // Each shorter prefix, the empty one included, must be refused rather than yield partial
        // data.
        for (int length = 0; length < zipped.Length; length++)
        {
            Assert.Throws<InvalidDataException>(() => GzipUtils.DeCompress(zipped, 0, length));
        }
    }

    [Fact]
    public void DataInAStreamIsReadFromItsPositionToTheEndOfTheGzipData()
    {
        byte[] content = [1, 2, 3];
        byte[] zipped = GzipUtils.EnCompress(content, 0, 3);
        // Two gzip members in a row yield their contents joined, and the trailing 9s are ignored.
        var stream = new MemoryStream([9, .. zipped, .. zipped, 9, 9]) { Position = 1 };
        Assert.Equal([1, 2, 3, 1, 2, 3], GzipUtils.DeCompress(stream));
        Assert.False(stream.CanRead);
    }
}
