using System.Text;

namespace Tavu;

/// <summary>Reads an answer as text. The class library throws when it doesn't know the charset that a server names.</summary>
internal static class AnswerText
{
    public static async Task<string> Read(HttpContent content)
    {
        Encoding encoding = EncodingOf(content.Headers.ContentType?.CharSet?.Trim('"') ?? "utf-8");
        using var reader = new StreamReader(await content.ReadAsStreamAsync(), encoding);
        return await reader.ReadToEndAsync();
    }

    private static Encoding EncodingOf(string charset)
    {
        try
        {
            return CodePagesEncodingProvider.Instance.GetEncoding(charset) ?? Encoding.GetEncoding(charset);
        }
        catch (Exception exception) when (exception is ArgumentException or NotSupportedException)
        {
            return Encoding.UTF8;
        }
    }
}
