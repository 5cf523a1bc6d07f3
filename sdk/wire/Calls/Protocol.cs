namespace Tavu;

/// <summary>How a call's arguments and reply are encoded.</summary>
public enum Protocol
{
    Json = 0,
    Protobuf = 1,
}
