using System.Numerics;
using System.Text.Json.Nodes;

namespace Engine.Skeletons;

/// <summary>An object in a skeleton's file. Whatever is wrong with it is an error that names the file and the place.</summary>
internal readonly struct FilePlace(StoredReader reader, JsonObject json)
{
    public IEnumerable<string> Names => json.Select(member => member.Key);

    public static FilePlace Root(string text, string file) => new(new StoredReader(file, (_, _) => null), StoredReader.Parse(text, file));

    public bool Has(string name) => json[name] != null;

    public T Get<T>(string name, T fallback)
    {
        T value = reader.Read(json, name, fallback)!;
        return IsFinite(json[name]) ? value : throw Error(name, "A number is too large.");
    }

    public T Need<T>(string name) => Has(name) ? Get<T>(name, default!) : throw Error(name, $"\"{name}\" is missing.");

    /// <summary>Reads two numbers, or one for both.</summary>
    public Vector2 Scale(string name) => json[name] is JsonArray ? Need<Vector2>(name) : new Vector2(Get(name, 1f));

    /// <summary>A misspelt member would go unnoticed otherwise.</summary>
    public void AllowOnly(params string[] names)
    {
        if (Names.FirstOrDefault(name => !names.Contains(name)) is { } unknown)
        {
            throw Error(unknown, $"\"{unknown}\" isn't known here, only {string.Join(", ", names)}.");
        }
    }

    /// <summary>An object in this one; an empty one when it is missing.</summary>
    public FilePlace Child(string name) => At(json[name] ?? new JsonObject());

    /// <summary>The objects in a list that may be missing.</summary>
    public FilePlace[] Items(string name) => json[name] switch
    {
        null => [],
        JsonArray items when !items.Contains(null) => [.. items.OfType<JsonNode>().Select(At)],
        _ => throw Error(name, "A list of objects is expected here."),
    };

    /// <summary>What a name in one of the members stands for.</summary>
    public T Find<T>(IReadOnlyDictionary<string, T> known, string kind, string? name, string member) =>
        name != null && known.TryGetValue(name, out T? found) ? found : throw Error(member, $"There is no {kind} \"{name}\".");

    public FormatException Error(string member, string message) => reader.Error(json[member] ?? json, message);

    private static bool IsFinite(JsonNode? node) => node is JsonArray items
        ? items.All(IsFinite)
        : node is not JsonValue value || !value.TryGetValue(out float number) || float.IsFinite(number);

    private FilePlace At(JsonNode node) => new(reader, node as JsonObject ?? throw reader.Error(node, "An object is expected here."));
}
