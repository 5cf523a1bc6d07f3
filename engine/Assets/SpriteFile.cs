/*
 * Reads a JSON description and the picture it names, and builds a sprite from the two. The
 * picture's path is resolved against the folder of the JSON file, not the working directory.
 */
using System.Numerics;
using System.Text.Json;
using System.Text.Json.Serialization;
using Engine.Graphics;

namespace Engine;

/// <summary>A JSON file beside a picture that tells how a sprite uses it: borders, and how many texels make a unit.</summary>
internal sealed record SpriteFile(string Picture, float[]? Border = null, float TexelsPerUnit = 100)
{
    /// <summary>
    /// A misspelt key fails the load instead of silently leaving a default in place.
    /// </summary>
    private static readonly JsonSerializerOptions s_Options = new(JsonSerializerDefaults.Web) { UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow };

    public static Sprite Load(string file)
    {
        try
        {
            SpriteFile sprite = JsonSerializer.Deserialize<SpriteFile>(File.ReadAllText(file), s_Options) ?? throw new JsonException("The file is empty.");
            string picture = Path.Combine(Path.GetDirectoryName(file)!, sprite.Picture);
            return new Sprite(Texture2D.FromPicture(File.ReadAllBytes(picture), picture))
            {
                Border = sprite.Border is { } border ? new Vector4(border) : default,
                TexelsPerUnit = sprite.TexelsPerUnit,
            };
        }
        catch (Exception e) when (e is JsonException or ArgumentException)
        {
            // Bad content ends up here, such as a Border of fewer than four numbers or a missing
            // Picture; I/O errors pass through unchanged.
            throw new FormatException($"{file}: {e.Message}", e);
        }
    }
}
