namespace Tavu.ProtocolBuffers;

/// <summary>How the value behind a field key is laid out. The numbers between are the refused group markers.</summary>
public enum Wire
{
    Varint = 0,
    Fixed64 = 1,
    LengthDelimited = 2,
    Fixed32 = 5,
}
