namespace Engine.Java;

/// <summary>A class or member that Java's side doesn't have.</summary>
public sealed class JavaException(string message) : Exception(message);
