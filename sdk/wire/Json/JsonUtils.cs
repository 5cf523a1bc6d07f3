using System.Globalization;
using System.Text;
using Newtonsoft.Json;

namespace Tavu;

/// <summary>The one place where the SDK turns objects into JSON text and back.</summary>
public static class JsonUtils
{
    private static readonly JsonSerializerSettings DefaultSettings = new()
    {
        StringEscapeHandling = StringEscapeHandling.EscapeNonAscii,

        // Text that looks like a date must come back as it was, also where the target type is not known.
        DateParseHandling = DateParseHandling.None,
        CheckAdditionalContent = true,
    };

    // Made once, and without the process's own defaults: what others set there must not change the protocol.
    private static readonly JsonSerializer defaultSerializer = JsonSerializer.Create(DefaultSettings);

    public static string SerializeObject(object? value, JsonSerializerSettings? settings = null)
    {
        if (settings is not null)
        {
            return JsonConvert.SerializeObject(value, settings);
        }

        var text = new StringBuilder(256);
        using var writer = new JsonTextWriter(new StringWriter(text, CultureInfo.InvariantCulture));
        writer.ArrayPool = CharPool.Shared;
        defaultSerializer.Serialize(writer, value);
        return text.ToString();
    }

    /// <summary>Null for JSON null and for empty text.</summary>
    public static T? DeserializeObject<T>(string value, JsonSerializerSettings? settings = null) =>
        (T?)DeserializeObject(value, typeof(T), settings);

    /// <inheritdoc cref="DeserializeObject{T}"/>
    public static object? DeserializeObject(string value, Type type, JsonSerializerSettings? settings = null)
    {
        if (settings is not null)
        {
            return JsonConvert.DeserializeObject(value, type, settings);
        }

        using var reader = new JsonTextReader(new StringReader(value));
        reader.ArrayPool = CharPool.Shared;
        return defaultSerializer.Deserialize(reader, type);
    }
}
