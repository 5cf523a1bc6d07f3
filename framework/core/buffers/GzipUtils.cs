using System.IO.Compression;

namespace zorv.utils;

public static class GzipUtils
{
    // The class library writes nothing at all for no data, which no decoder takes for gzip.
    private static readonly byte[] noData = [0x1F, 0x8B, 8, 0, 0, 0, 0, 0, 0, 3, 3, 0, 0, 0, 0, 0, 0, 0, 0, 0];

    public static byte[] EnCompress(byte[] input, int index, int count) =>
        EnCompress(new MemoryStream(input, index, count));

    /// <summary>Compresses the whole stream, from its start.</summary>
    public static byte[] EnCompress(Stream stream)
    {
        stream.Position = 0;
        using var output = new MemoryStream();
        using (var gzip = new GZipStream(output, CompressionMode.Compress))
        {
            stream.CopyTo(gzip);
        }

        return stream.Position == 0 ? [.. noData] : output.ToArray();
    }

    public static byte[] DeCompress(byte[] input, int index, int count) =>
        DeCompress(new MemoryStream(input, index, count));

    /// <summary>Decompresses from the stream's position on and closes the stream.</summary>
    public static byte[] DeCompress(Stream stream) => DeCompress(stream, Array.MaxLength);

    /// <summary>For data from outside, of which a little may stand for gigabytes.</summary>
    internal static byte[] DeCompress(Stream stream, int maxLength)
    {
        using var output = new MemoryStream();
        using (var gzip = new GZipStream(new CompleteGzipStream(stream), CompressionMode.Decompress))
        {
            // Not CopyTo: it reads the input to its end, whether or not the data ends before.
            byte[] chunk = new byte[4096];
            for (int count; (count = gzip.Read(chunk)) > 0;)
            {
                if (output.Length + count > maxLength)
                {
                    throw new InvalidDataException($"gzip data holds more than {maxLength} bytes");
                }

                output.Write(chunk, 0, count);
            }
        }

        return output.ToArray();
    }
}
