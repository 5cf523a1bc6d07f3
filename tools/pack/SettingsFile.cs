/*
 * Loads a JSON settings file once and hands out its top-level texts by name, turning each mistake
 * it checks for into a PackException that names the file. Needed builds on Optional, and
 * CheckAddress on Needed.
 */
using System.Text.Json;
using Engine.Assets;

namespace Packer;

/// <summary>One of a game's files of settings, which goes into the app as it stands.</summary>
internal sealed class SettingsFile
{
    private readonly JsonElement m_Settings;

    public SettingsFile(string path)
    {
        Path = File.Exists(path) ? path : throw new PackException($"There is no {path}.");
        try
        {
            // Comments and trailing commas are accepted, though strict JSON forbids both.
            var options = new JsonDocumentOptions { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true };
            m_Settings = JsonElement.Parse(File.ReadAllText(path), options);
        }
        catch (JsonException e)
        {
            throw new PackException($"{path} is no JSON: {e.Message}");
        }
    }

    public string Path { get; }

    /// <summary>Empty when it isn't set.</summary>
    public string Optional(string name)
    {
        // TryGetProperty throws on anything but an object, so the kind is tested first; a file
        // that holds just a list counts as having nothing set.
        if (m_Settings.ValueKind != JsonValueKind.Object || !m_Settings.TryGetProperty(name, out JsonElement value))
        {
            return "";
        }

        return value.ValueKind == JsonValueKind.String ? value.GetString()! : throw Wrong(name, "must be a text.");
    }

    /// <summary>
    /// A text that is set but empty counts as missing too.
    /// </summary>
    public string Needed(string name) => Optional(name) is { Length: > 0 } text ? text : throw Wrong(name, "is missing.");

    /// <summary>Refuses now what every player would refuse later.</summary>
    public void CheckAddress(string name)
    {
        try
        {
            SafeAddress.Check(Needed(name));
        }
        catch (UnsafeContentException e)
        {
            throw Wrong(name, $"is refused. {e.Message}");
        }
    }

    public PackException Wrong(string name, string why) => new($"\"{name}\" in {Path} {why}");
}
