namespace Engine;

/// <summary>
/// Writes files so that nobody ever finds half of one: not after a crash either. <see cref="Write"/> does it at once; an
/// instance takes the content bit by bit, and leaves nothing behind unless it is finished.
/// </summary>
public sealed class WholeFile : IDisposable
{
    private const string PartialEnding = ".part";

    private readonly string m_Partial;

    /// <param name="folder">Where the file is going to be; made where needed.</param>
    public WholeFile(string folder)
    {
        m_Partial = Path.Combine(Directory.CreateDirectory(folder).FullName, $"{Guid.NewGuid():N}{PartialEnding}");

        // Without a buffer, a full disk fails the write and not the clean-up after it.
        Content = new FileStream(m_Partial, FileMode.CreateNew, FileAccess.ReadWrite, FileShare.Read, bufferSize: 0);
    }

    public Stream Content { get; }

    /// <summary>Whether the path is a temporary file of this class: one still being written, or left by a process that ended.</summary>
    public static bool IsPartial(string path) =>
        Path.GetExtension(path) == PartialEnding && Guid.TryParseExact(Path.GetFileNameWithoutExtension(path), "N", out _);

    /// <summary>Makes the file's folder where needed and replaces an old file.</summary>
    public static void Write(string path, ReadOnlySpan<byte> content)
    {
        using var file = new WholeFile(Path.GetDirectoryName(path)!);
        file.Content.Write(content);
        file.Finish(path);
    }

    /// <summary>Moves the finished file to its path, replacing any file there.</summary>
    public void Finish(string path)
    {
        Content.Dispose();
        File.Move(m_Partial, path, overwrite: true);
    }

    public void Dispose()
    {
        Content.Dispose();
        File.Delete(m_Partial);
    }
}
