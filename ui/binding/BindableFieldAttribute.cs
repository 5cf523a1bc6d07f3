namespace VariableBinding;

/// <summary>Marks a field that <see cref="VariableBinder.BindDataTo"/> fills from the variable of the same name.</summary>
[AttributeUsage(AttributeTargets.Field, Inherited = false)]
public sealed class BindableFieldAttribute : Attribute;
