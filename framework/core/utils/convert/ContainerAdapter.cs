/*
 * Closes an open adapter type over a container's element type and creates it by reflection:
 * List<int> with ListValueOpt<> gives a ListValueOpt<int>.
 */
namespace zorv.utils;

/// <summary>Makes the adapter of a container type for its element type.</summary>
internal static class ContainerAdapter
{
    public static TAdapter? MakeForList<TAdapter>(Type valueType, Type arrayAdapter, Type listAdapter)
        where TAdapter : class =>
        valueType.IsArray
            ? Make<TAdapter>(arrayAdapter, valueType.GetElementType()!)
            : MakeForGeneric<TAdapter>(valueType, typeof(List<>), listAdapter);

    /// <summary>
    /// The definition must match exactly, so a subclass or interface of the container doesn't
    /// count. A type that isn't generic makes GetGenericTypeDefinition throw instead of giving
    /// null.
    /// </summary>
    public static TAdapter? MakeForGeneric<TAdapter>(Type valueType, Type definition, Type adapter)
        where TAdapter : class =>
        valueType.GetGenericTypeDefinition() == definition
            ? Make<TAdapter>(adapter, valueType.GetGenericArguments()[0])
            : null;

    private static TAdapter Make<TAdapter>(Type adapter, Type elementType) =>
        (TAdapter)Activator.CreateInstance(adapter.MakeGenericType(elementType))!;
}
