using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Engine.Assets;

/// <summary>
/// A catalog's JSON:
/// <c>{ "signature": …, "catalog": { "id", "bundles": { name: { "path", "size", "sha256" } }, "assets": { key: [bundle names] } } }</c>.
/// The signature covers the catalog's text just as it stands in the file.
/// </summary>
internal sealed record CatalogFile(string Id, Dictionary<string, CatalogFile.Bundle> Bundles, Dictionary<string, string[]> Assets)
{
    private const int MaxSignatureLength = 1024;

    private static readonly JsonSerializerOptions s_Json = new(JsonSerializerDefaults.Web)
    {
        RespectRequiredConstructorParameters = true,
        RespectNullableAnnotations = true,
        WriteIndented = true,
        NewLine = "\n",
    };

    /// <param name="Path">Relative to the catalog.</param>
    /// <param name="Size">In bytes.</param>
    /// <param name="Sha256">In lower-case hexadecimal digits.</param>
    /// <param name="IsPackaged">It came with the app: the path is relative to the packaged resources.</param>
    internal sealed record Bundle(string Path, long Size, string Sha256, bool IsPackaged = false);

    /// <param name="json">The file's content.</param>
    /// <param name="key">Whose signature the catalog must bear; none for a packaged catalog.</param>
    /// <exception cref="UnsafeContentException">The signature is missing or made with another key.</exception>
    /// <exception cref="JsonException">The text is no catalog.</exception>
    public static CatalogFile Read(ReadOnlySpan<byte> json, ECDsa? key)
    {
        (Range? place, byte[]? signature) = Skim(json);
        ReadOnlySpan<byte> catalog = json[place ?? throw new JsonException("The file holds no catalog.")];
        if (key != null)
        {
            if (signature == null)
            {
                throw new UnsafeContentException("The catalog is not signed.");
            }

            if (!key.VerifyData(catalog, signature, HashAlgorithmName.SHA256))
            {
                throw new UnsafeContentException("The catalog's signature is not that of the game's makers.");
            }
        }

        return JsonSerializer.Deserialize<CatalogFile>(catalog, s_Json)!;
    }

    public byte[] Write(ECDsa? key)
    {
        string catalog = JsonSerializer.Serialize(this, s_Json);
        byte[]? signature = key?.SignData(Encoding.UTF8.GetBytes(catalog), HashAlgorithmName.SHA256);
        string head = signature == null ? "" : $"\"signature\": \"{Convert.ToBase64String(signature)}\",\n";
        return Encoding.UTF8.GetBytes($"{{\n{head}\"catalog\": {catalog}\n}}\n");
    }

    // Only finds the two members, without deserialising: the text is untrusted until its signature is checked.
    private static (Range? Catalog, byte[]? Signature) Skim(ReadOnlySpan<byte> json)
    {
        Range? catalog = null;
        byte[]? signature = null;
        var reader = new Utf8JsonReader(json);
        reader.Read();
        while (reader.Read() && reader.TokenType == JsonTokenType.PropertyName)
        {
            bool isCatalog = reader.ValueTextEquals("catalog"u8), isSignature = reader.ValueTextEquals("signature"u8);
            reader.Read();
            int start = (int)reader.TokenStartIndex;
            reader.Skip();
            if (isCatalog && reader.TokenType == JsonTokenType.EndObject)
            {
                catalog = start..(int)reader.BytesConsumed;
            }
            else if (isSignature && reader.TokenType == JsonTokenType.String && reader.ValueSpan.Length <= MaxSignatureLength)
            {
                reader.TryGetBytesFromBase64(out signature);
            }
        }

        return (catalog, signature);
    }
}
