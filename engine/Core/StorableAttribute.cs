namespace Engine;

/// <summary>A plain class whose stored fields are stored inside the field that holds it.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct)]
public sealed class StorableAttribute : Attribute;
