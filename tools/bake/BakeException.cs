namespace Baker;

/// <summary>A mistake of the user's, told in one line.</summary>
internal sealed class BakeException(string message) : Exception(message);
