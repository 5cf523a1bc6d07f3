namespace Table;

/// <summary>A page of the menu.</summary>
/// <param name="Title">What it is called.</param>
/// <param name="Note">What one finds there.</param>
/// <param name="Picture">The key of its picture.</param>
/// <param name="Scene">The scene's name, in the catalog or among the app's own.</param>
public sealed record PageRow(string Title, string Note, string Picture, string Scene);
