namespace Engine.Net;

/// <summary>How a <see cref="WebRequest"/> ended.</summary>
public enum WebRequestOutcome
{
    Pending,

    /// <summary>A whole answer with a 2xx status.</summary>
    Success,

    /// <summary>An answer with another status, or a redirect that was not followed.</summary>
    StatusError,

    /// <summary>The request could not be sent, or its answer broke off.</summary>
    ConnectionError,

    TimedOut,

    /// <summary>The answer was larger than <see cref="WebRequest.MaxResponseBytes"/>.</summary>
    TooLarge,

    /// <summary>The body could not be written to <see cref="WebRequest.Destination"/>.</summary>
    WriteError,

    Aborted,
}
