using System.Resources;

namespace zorv.utils;

/// <summary>
/// Loads the word tables of the folder "tables", one word a line. Seeded names depend on the number and the order of
/// the words.
/// </summary>
internal static class WordTable
{
    /// <param name="name">The file's path without its ending, with dots between folders.</param>
    public static string[] Load(string name)
    {
        string resource = $"nerithbase.names.{name}.txt";
        using Stream stream = typeof(WordTable).Assembly.GetManifestResourceStream(resource)
            ?? throw new MissingManifestResourceException($"There is no word table {resource}.");
        using var reader = new StreamReader(stream);
        var words = new List<string>();
        while (reader.ReadLine() is { } word)
        {
            words.Add(word);
        }

        return [.. words];
    }
}
