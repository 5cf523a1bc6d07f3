namespace Packer;

/// <summary>A mistake in what is to be packed, told in one line.</summary>
public sealed class PackException(string message) : Exception(message);
