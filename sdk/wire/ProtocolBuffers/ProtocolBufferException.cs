namespace Tavu.ProtocolBuffers;

/// <summary>The bytes are no valid message.</summary>
public class ProtocolBufferException(string message) : Exception(message);
