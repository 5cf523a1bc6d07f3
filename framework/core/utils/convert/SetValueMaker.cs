namespace zorv.utils;

public static class SetValueMaker
{
    /// <summary>An adapter for the hash set type; null for an array or another generic type.</summary>
    public static ISetValue? Make(Type valueType) =>
        valueType.IsArray
            ? null
            : ContainerAdapter.MakeForGeneric<ISetValue>(valueType, typeof(HashSet<>), typeof(SetObjectOpt<>));
}
