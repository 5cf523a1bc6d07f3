/*
 * Describes a change of a client connection; a new instance reads LOST and NONE, as both are 0.
 */
namespace battlelogic.clientframework;

public class NetClientEvent
{
    public NetClientEventType EventType { get; set; }

    public NetClientEventCode EventCode { get; set; }

    public int SubCode { get; set; }
}

public enum NetClientEventType
{
    LOST = 0,
    CONNECTED = 1,
}

public enum NetClientEventCode
{
    NONE = 0,
    ERROR = 1,
}
