/*
 * Packs one value into a short Base64 string and back, so that values of different kinds can share
 * one string field. Kinds made of floats take a common path: the writers pass their components to
 * the span overload, and the readers ask Floats for a fixed count and match on the array's length.
 * All readers go through Decode, whose null for unreadable text they turn into their default. The
 * order of the components is the stored format, so a writer and its reader must change together.
 */
using System.Buffers.Binary;
using System.Numerics;
using System.Text;
using Engine;

namespace VariableBinding;

/// <summary>
/// The text form of stored values: Base64 of their bytes, little-endian. What can't be read gives the kind's default,
/// as a whole.
/// </summary>
public static class DataConverter
{
    public const int s_SizeOfFloat = 4;

    public static string GetString(bool value) => Convert.ToBase64String([value ? (byte)1 : (byte)0]);

    public static string GetString(float value) => GetString([value]);

    public static string GetString(int value)
    {
        Span<byte> bytes = stackalloc byte[sizeof(int)];
        BinaryPrimitives.WriteInt32LittleEndian(bytes, value);
        return Convert.ToBase64String(bytes);
    }

    /// <summary>
    /// Null is written like an empty string, so it comes back as "" and the two can't be told apart
    /// afterwards.
    /// </summary>
    public static string GetString(string? value) => Convert.ToBase64String(Encoding.UTF8.GetBytes(value ?? ""));

    public static string GetString(Color value) => GetString([value.R, value.G, value.B, value.A]);

    public static string GetString(Vector2 value) => GetString([value.X, value.Y]);

    public static string GetString(Vector3 value) => GetString([value.X, value.Y, value.Z]);

    public static string GetString(Vector4 value) => GetString([value.X, value.Y, value.Z, value.W]);

    public static string GetString(Rect value) => GetString([value.X, value.Y, value.Width, value.Height]);

    /// <summary>
    /// The first byte alone decides, and any value but 0 counts as true.
    /// </summary>
    public static bool ToBoolean(string? text) => Decode(text) is [var first, ..] && first != 0;

    public static float ToSingle(string? text) => Floats(text, 1) is [var value] ? value : 0;

    public static int ToInt32(string? text) =>
        Decode(text) is { Length: >= sizeof(int) } bytes ? BinaryPrimitives.ReadInt32LittleEndian(bytes) : 0;

    public static string ToString(string? text) => Decode(text) is { } bytes ? Encoding.UTF8.GetString(bytes) : "";

    /// <summary>
    /// The fallback is white, where the other float kinds fall back to zeros: a colour variable
    /// without data reads as white.
    /// </summary>
    public static Color ToColor(string? text) => Floats(text, 4) is [var r, var g, var b, var a] ? new Color(r, g, b, a) : Color.White;

    public static Vector2 ToVector2(string? text) => Floats(text, 2) is [var x, var y] ? new Vector2(x, y) : default;

    public static Vector3 ToVector3(string? text) => Floats(text, 3) is [var x, var y, var z] ? new Vector3(x, y, z) : default;

    public static Vector4 ToVector4(string? text) => Floats(text, 4) is [var x, var y, var z, var w] ? new Vector4(x, y, z, w) : default;

    public static Rect ToRect(string? text) =>
        Floats(text, 4) is [var x, var y, var width, var height] ? new Rect(x, y, width, height) : default;

    private static string GetString(ReadOnlySpan<float> values)
    {
        Span<byte> bytes = stackalloc byte[values.Length * s_SizeOfFloat];
        for (int i = 0; i < values.Length; i++)
        {
            BinaryPrimitives.WriteSingleLittleEndian(bytes[(i * s_SizeOfFloat)..], values[i]);
        }

        return Convert.ToBase64String(bytes);
    }

    private static float[]? Floats(string? text, int count)
    {
        // Bytes beyond the count are ignored, but too few fail as a whole: 12 bytes are enough for
        // a Vector3, while a Vector4 needs 16.
        if (Decode(text) is not { } bytes || bytes.Length < count * s_SizeOfFloat)
        {
            return null;
        }

        float[] values = new float[count];
        for (int i = 0; i < count; i++)
        {
            values[i] = BinaryPrimitives.ReadSingleLittleEndian(bytes.AsSpan(i * s_SizeOfFloat));
        }

        return values;
    }

    private static byte[]? Decode(string? text)
    {
        if (string.IsNullOrEmpty(text))
        {
            return null;
        }

        // Four characters hold at most three bytes, and the extra three cover the rounding down.
        // The 8 characters of an int get room for 9 bytes, of which 4 are used and the rest cut
        // off.
        byte[] bytes = new byte[(text.Length / 4 * 3) + 3];
        return Convert.TryFromBase64String(text, bytes, out int length) ? bytes[..length] : null;
    }
}
