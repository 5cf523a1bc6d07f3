using ProtoBuf;

namespace Framework.Tests.Services.Messages;

[ProtoContract]
public record Move
{
    [ProtoMember(1)]
    public int Unit { get; set; }

    [ProtoMember(2)]
    public byte[] Path { get; set; } = [];
}

[ProtoContract]
public record Moved
{
    [ProtoMember(1)]
    public int Unit { get; set; }
}

/// <summary>A message as the game's code generator makes them.</summary>
public class Ping : zorv.codec.IValidator
{
    public byte Number { get; set; }

    public static Ping DeserializeFrom(Stream stream) => new() { Number = (byte)Math.Max(0, stream.ReadByte()) };

    public static void Serialize(Stream stream, Ping ping) => stream.WriteByte(ping.Number);

    public bool Validate() => Number > 0;
}

public class LoudPing : Ping
{
    // For such functions the compiler adds a class to this one, of the same name as that in the next one.
    public static Func<Ping, bool> IsLoud => ping => ping.Number > 99;
}

public class Broken
{
    public static Func<Broken, bool> IsBroken => _ => true;

    public static Broken DeserializeFrom(Stream stream) => new();

    public static int Serialize(Stream stream, Broken broken) => 0;
}
