namespace zorv.utils;

public static class ListValueMaker
{
    /// <summary>An adapter for the array or list type; null for another generic type.</summary>
    public static IListValue? Make(Type valueType) =>
        ContainerAdapter.MakeForList<IListValue>(valueType, typeof(ArrayObjectOpt<>), typeof(ListObjectOpt<>));
}
