using System.Globalization;
using Newtonsoft.Json;

namespace Tavu;

/// <summary>Carries 64-bit integers as JSON strings, because many JSON readers keep only 53 bits of a number.</summary>
public class LongJsonConvert : JsonConverter
{
    public override bool CanConvert(Type objectType) => objectType == typeof(long) || objectType == typeof(long[]);

    public override void WriteJson(JsonWriter writer, object? value, JsonSerializer serializer)
    {
        if (value is not long[] array)
        {
            writer.WriteValue(Convert.ToString(value, CultureInfo.InvariantCulture));
            return;
        }

        writer.WriteStartArray();
        foreach (long item in array)
        {
            writer.WriteValue(item.ToString(CultureInfo.InvariantCulture));
        }

        writer.WriteEndArray();
    }

    public override object? ReadJson(
        JsonReader reader, Type objectType, object? existingValue, JsonSerializer serializer) =>
        reader.Value switch
        {
            // The usual forms. The serializer would convert them to the same, but by way of its whole machinery.
            string text when long.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out long number) =>
                number,
            long number => number,
            _ => serializer.Deserialize(reader, objectType),
        };
}
