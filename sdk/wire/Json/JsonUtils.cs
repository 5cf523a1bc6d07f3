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
    };

    public static string SerializeObject(object? value, JsonSerializerSettings? settings = null) =>
        JsonConvert.SerializeObject(value, settings ?? DefaultSettings);

    /// <summary>Null for JSON null and for empty text.</summary>
    public static T? DeserializeObject<T>(string value, JsonSerializerSettings? settings = null) =>
        JsonConvert.DeserializeObject<T>(value, settings ?? DefaultSettings);

    /// <inheritdoc cref="DeserializeObject{T}"/>
    public static object? DeserializeObject(string value, Type type, JsonSerializerSettings? settings = null) =>
        JsonConvert.DeserializeObject(value, type, settings ?? DefaultSettings);
}
