using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Engine.Assets;

/// <summary>
/// A catalog's JSON: <c>{ "signature": …, "catalog": { "id", "bundles": { name: { "path", "size", "sha256" } }, "assets": { key: [bundle names] } } }</c>.
/// The signature covers the catalog's text just as it stands in the file.
/// </summary>
internal sealed record CatalogFile(string Id, Dictionary<string, CatalogFile.Bundle> Bundles, Dictionary<string, string[]> Assets)
{
    private static readonly JsonSerializerOptions s_Json = new(JsonSerializerDefaults.Web)
    {
        RespectRequiredConstructorParameters = true,
        RespectNullableAnnotations = true,
        WriteIndented = true,
        NewLine = "\n",
    };

    /// <param name="Path">From the catalog's place on.</param>
    /// <param name="Size">In bytes.</param>
    /// <param name="Sha256">In lower-case hexadecimal digits.</param>
    /// <param name="IsPackaged">It came with the app: the path goes from the packaged resources on.</param>
    internal sealed record Bundle(string Path, long Size, string Sha256, bool IsPackaged = false);

    /// <param name="json">The file's content.</param>
    /// <param name="key">Whose signature the catalog must bear; none for a packaged catalog.</param>
    /// <exception cref="UnsafeContentException">The signature is missing or another's.</exception>
    /// <exception cref="JsonException">The text is no catalog.</exception>
    public static CatalogFile Read(ReadOnlyMemory<byte> json, ECDsa? key)
    {
        using JsonDocument document = JsonDocument.Parse(json);
        if (document.RootElement.ValueKind != JsonValueKind.Object || !document.RootElement.TryGetProperty("catalog", out JsonElement catalog))
        {
            throw new JsonException("The file holds no catalog.");
        }

        if (key != null)
        {
            byte[]? signature = null;
            if (!document.RootElement.TryGetProperty("signature", out JsonElement value) || value.ValueKind != JsonValueKind.String || !value.TryGetBytesFromBase64(out signature))
            {
                throw new UnsafeContentException("The catalog is not signed.");
            }

            if (!key.VerifyData(JsonMarshal.GetRawUtf8Value(catalog), signature, HashAlgorithmName.SHA256))
            {
                throw new UnsafeContentException("The catalog's signature is not that of the game's makers.");
            }
        }

        return catalog.Deserialize<CatalogFile>(s_Json)!;
    }

    public byte[] Write(ECDsa? key)
    {
        string catalog = JsonSerializer.Serialize(this, s_Json);
        string signature = key == null ? "" : $"\"signature\": \"{Convert.ToBase64String(key.SignData(Encoding.UTF8.GetBytes(catalog), HashAlgorithmName.SHA256))}\",\n";
        return Encoding.UTF8.GetBytes($"{{\n{signature}\"catalog\": {catalog}\n}}\n");
    }
}
