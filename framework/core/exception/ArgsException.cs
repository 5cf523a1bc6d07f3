namespace zorv.exception;

/// <summary>A failed argument or state check.</summary>
public class ArgsException(string message) : Exception(message);
