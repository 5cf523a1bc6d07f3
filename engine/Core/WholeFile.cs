namespace Engine;

/// <summary>Writes files so that nobody ever finds half of one: not after a crash either.</summary>
public static class WholeFile
{
    private const string PartialEnding = ".part";

    /// <summary>Whether the file is one that is still being written, or was when the app ended.</summary>
    public static bool IsPartial(string path) => path.EndsWith(PartialEnding, StringComparison.Ordinal);

    /// <summary>Makes the file's folder where needed and replaces an old file.</summary>
    public static void Write(string path, ReadOnlySpan<byte> content)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        string partial = $"{path}.{Guid.NewGuid():N}{PartialEnding}";
        try
        {
            File.WriteAllBytes(partial, content);
            File.Move(partial, path, overwrite: true);
        }
        finally
        {
            File.Delete(partial);
        }
    }
}
