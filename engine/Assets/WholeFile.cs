namespace Engine.Assets;

/// <summary>Writes files so that nobody ever finds half of one: not after a crash either.</summary>
public static class WholeFile
{
    /// <summary>Makes the file's folder where needed and replaces an old file.</summary>
    public static void Write(string path, ReadOnlySpan<byte> content)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        string partial = $"{path}.{Guid.NewGuid():N}.part";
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
