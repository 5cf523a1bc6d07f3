using System.Diagnostics.CodeAnalysis;
using System.Text;

namespace zorv.utils;

public static class StringUtil
{
    private const int MaxPooledCapacity = 65536;
    private const long MinIdValue = 10000000;

    public static bool IsEmpty([NotNullWhen(false)] string? val) => string.IsNullOrEmpty(val);

    /// <summary>Picks <paramref name="count"/> characters from <paramref name="strBase"/>.</summary>
    public static string RandomString(string strBase, int count) =>
        new(Random.Shared.GetItems<char>(strBase, count));

    /// <summary>The text forms of all objects, one after the other.</summary>
    public static string Connect(params object?[] obj)
    {
        StringBuilder builder = ObjPoolInsThreadLocal<StringBuilder>.Malloc() ?? new StringBuilder();
        builder.Clear();
        foreach (object? value in obj)
        {
            builder.Append(value);
        }

        string text = builder.ToString();
        builder.Clear();
        if (builder.Capacity < MaxPooledCapacity)
        {
            ObjPoolInsThreadLocal<StringBuilder>.Free(builder);
        }

        return text;
    }

    public static string Join(string sep, params object?[] obj) => string.Join(sep, obj);

    /// <summary>Packs an id of at most 8 characters into a number, one byte for each.</summary>
    public static long IDStr2Int(string value)
    {
        Args.Verify(value.Length <= 8);
        long result = 0;
        foreach (char c in value)
        {
            result = result * 256 + c;
        }

        return result;
    }

    /// <summary>The text of a packed id; empty for numbers too small to be one.</summary>
    public static string IDInt2Str(long val)
    {
        if (val < MinIdValue)
        {
            return "";
        }

        Span<char> text = stackalloc char[8];
        int start = text.Length;
        for (; val > 0; val /= 256)
        {
            text[--start] = (char)(val % 256);
        }

        return new string(text[start..]);
    }
}
