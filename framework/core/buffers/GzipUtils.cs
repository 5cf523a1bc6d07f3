using System.IO.Compression;

namespace zorv.utils;

public static class GzipUtils
{
    public static byte[] EnCompress(byte[] input, int index, int count)
    {
        using var output = new MemoryStream();
        using (var gzip = new GZipStream(output, CompressionMode.Compress))
            gzip.Write(input, index, count);
        return output.ToArray();
    }

    /// <summary>Compresses the whole stream, from its start.</summary>
    public static byte[] EnCompress(Stream stream)
    {
        stream.Position = 0;
        using var output = new MemoryStream();
        using (var gzip = new GZipStream(output, CompressionMode.Compress))
            stream.CopyTo(gzip);
        return output.ToArray();
    }

    public static byte[] DeCompress(byte[] input, int index, int count) =>
        DeCompress(new MemoryStream(input, index, count));

    /// <summary>Decompresses from the stream's position on and closes the stream.</summary>
    public static byte[] DeCompress(Stream stream)
    {
        using var output = new MemoryStream();
        using (var gzip = new GZipStream(new CompleteGzipStream(stream), CompressionMode.Decompress))
            gzip.CopyTo(output);
        return output.ToArray();
    }
}
