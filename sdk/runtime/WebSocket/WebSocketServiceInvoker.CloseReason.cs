namespace Tavu;

public partial class WebSocketServiceInvoker
{
    /// <summary>Why the connection was closed. Codes without a name here come from the transport.</summary>
    public enum CloseReason
    {
        /// <summary>Sent as 1000.</summary>
        NormalClosed = 0,

        GoingAway = 1001,
        InvalidArguments = 4000,
        HandshakeRequire = 4001,
        HandshakeTimeout = 4002,

        /// <summary>The backend refused the token.</summary>
        HandshakeToken = 4003,

        KeepaliveTimeout = 4004,
        SessionRefresh = 4005,
        SessionLogout = 4006,
        BackendUnavailable = 4007,
    }
}
