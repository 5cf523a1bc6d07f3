namespace Engine.Assets;

/// <summary>No catalog and no packaged file has the name. An asset that exists but can't be fetched fails with another error.</summary>
public sealed class UnknownAssetException(Type type, string name) : FileNotFoundException($"There is no {type.Name} \"{name}\".");
