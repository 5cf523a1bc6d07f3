using System.Collections;

namespace zorv.validator;

/// <summary>Sees all kinds of collections alike: sets, for one, do not implement the untyped interface.</summary>
internal static class Elements
{
    public static bool IsCollection(Type tp) =>
        typeof(ICollection).IsAssignableFrom(tp) || IsTypedCollection(tp) || tp.GetInterfaces().Any(IsTypedCollection);

    /// <summary>The elements of a collection; null for anything else.</summary>
    public static IEnumerable<object?>? Of(object? value) =>
        value is IEnumerable elements && IsCollection(value.GetType()) ? elements.Cast<object?>() : null;

    private static bool IsTypedCollection(Type tp) =>
        tp.IsGenericType && tp.GetGenericTypeDefinition() is { } definition
        && (definition == typeof(ICollection<>) || definition == typeof(IReadOnlyCollection<>));
}
