namespace Engine.Assets;

/// <summary>Content that isn't used because nothing proves that it comes from the game's makers.</summary>
public sealed class UnsafeContentException(string message) : Exception(message);
