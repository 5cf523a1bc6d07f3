/*
 * Finds the texture of an atlas page by reading the material file that the page names, for a bake
 * where the user named no texture. A relative texture is written relative to the material, so it
 * is rewritten to start from the skeleton's folder. A missing or malformed material ends as a
 * BakeException.
 */
using System.Text.Json;
using System.Text.Json.Nodes;
using Engine.Skeletons;

namespace Baker;

internal static class PageTexture
{
    private const string Ending = ".material.json";

    private static readonly JsonDocumentOptions s_Lenient =
        new() { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true };

    /// <summary>The name of the texture in a page's material, as a file in the skeleton's folder would write it.</summary>
    public static string Find(AtlasPage page, string skeletonFolder)
    {
        string material = page.MaterialName;
        string path = Path.Combine(skeletonFolder, material.EndsWith(Ending, StringComparison.Ordinal) ? material : material + Ending);
        if (!IsRelative(material) || !File.Exists(path))
        {
            throw new BakeException($"The material \"{material}\" isn't beside the skeleton: name its texture with --texture.");
        }

        try
        {
            var file = JsonNode.Parse(File.ReadAllText(path), documentOptions: s_Lenient);
            // A value of the wrong JSON kind throws InvalidOperationException, which the catch
            // below turns into a mistake; the BakeException here passes its filter unchanged.
            string texture = file?["textures"]?["_MainTex"]?.GetValue<string>()
                ?? throw new BakeException($"{path} has no texture \"_MainTex\": name one with --texture.");
            // With the material "../shared/skin" and its texture "./skin", the result is
            // "./../shared/skin". Other names are returned as they are.
            return IsRelative(texture)
                ? "./" + Path.GetRelativePath(skeletonFolder, Path.Combine(Path.GetDirectoryName(path)!, texture)).Replace('\\', '/')
                : texture;
        }
        catch (Exception e) when (e is JsonException or InvalidOperationException or ArgumentException)
        {
            throw new BakeException($"{path}: {e.Message}");
        }
    }

    /// <summary>
    /// True for "./a" and "../a/b"; false for "a/b" and for a lone ".", as something must follow
    /// the first slash.
    /// </summary>
    private static bool IsRelative(string name) => name.Split('/') is ["." or "..", _, ..];
}
