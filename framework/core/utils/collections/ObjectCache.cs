/*
 * Holds arrays that callers can share because a zero-length array has no element to change.
 */
namespace zorv.utils;

/// <summary>Shared empty arrays.</summary>
public abstract class ObjectCache
{
    public static readonly object[] OBJECT_ARRAY0 = [];
    public static readonly string[] STRING_ARRAY0 = [];

    protected ObjectCache()
    {
    }
}
