namespace VariableBinding;

/// <summary>What has fields that are marked with <see cref="BindableFieldAttribute"/>.</summary>
public interface IBindableClass;
