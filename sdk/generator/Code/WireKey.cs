using Tavu.Generator.Schema;

namespace Tavu.Generator.Code;

/// <summary>A field's key: its number and the layout of its value.</summary>
internal static class WireKey
{
    private const int Varint = 0;
    private const int Fixed64 = 1;
    private const int LengthDelimited = 2;

    /// <summary>The last field whose key is one byte.</summary>
    public const int LastShortField = 15;

    public static int Of(Field field) =>
        field.Presence is Presence.Repeated or Presence.Map
            ? (field.Number << 3) | LengthDelimited
            : Of(field.Number, field.Type);

    public static int Of(int number, ScalarType type) => (number << 3) | type switch
    {
        ScalarType.Double => Fixed64,
        ScalarType.String or ScalarType.Bytes or ScalarType.Message => LengthDelimited,
        _ => Varint,
    };

    /// <summary>The key of a single element of a packed field.</summary>
    public static int OfElement(Field field) => (field.Number << 3) | Varint;

    /// <summary>The key's bytes as the wire has them, the first one lowest.</summary>
    public static string Bytes(int key) =>
        key < 0x80 ? $"0x{key:X2}" : $"0x{key >> 7:X2}{(key & 0x7F) | 0x80:X2}";
}
