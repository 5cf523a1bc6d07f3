namespace zorv.exception;

/// <summary>Misuse of the framework that is not a failed argument check.</summary>
public class NerithException(string message) : Exception(message);
