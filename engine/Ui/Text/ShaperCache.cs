using System.Collections;
using System.Reflection;
using SkiaSharp;
using Topten.RichTextKit;

namespace Engine.Ui;

/// <summary>RichTextKit caches a shaper, and with it the font's data, for every typeface, and has no public way to remove one.</summary>
internal static class ShaperCache
{
    private static readonly IDictionary s_Shapers = (IDictionary)typeof(TextBlock).Assembly
        .GetType("Topten.RichTextKit.TextShaper", throwOnError: true)!
        .GetField("_shapers", BindingFlags.Static | BindingFlags.NonPublic)!
        .GetValue(null)!;

    public static void Remove(SKTypeface typeface)
    {
        lock (s_Shapers)
        {
            (s_Shapers[typeface] as IDisposable)?.Dispose();
            s_Shapers.Remove(typeface);
        }
    }
}
