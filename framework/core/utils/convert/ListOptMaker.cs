namespace zorv.utils;

public static class ListOptMaker
{
    /// <summary>An adapter for the array or list type; null for another generic type.</summary>
    public static IListOpt? Make(Type valueType) =>
        ContainerAdapter.MakeForList<IListOpt>(valueType, typeof(ArrayValueOpt<>), typeof(ListValueOpt<>));
}
