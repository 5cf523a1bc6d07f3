namespace Tavu;

/// <summary>The state of the connection to the backend.</summary>
public enum ConnState
{
    None = 0,

    /// <summary>Connecting, or waiting for the answer to the handshake.</summary>
    Opening = 1,

    Opened = 2,
    Closed = 3,
}

public delegate void ConnStateChanged(ConnState state);
