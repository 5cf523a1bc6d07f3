namespace Engine.Net;

/// <summary>A received message: either a text or bytes.</summary>
public readonly record struct WebSocketMessage(string? Text, byte[]? Data);
