namespace Tavu.Scheme;

/// <summary>
/// The binary encoder and decoder of every message, by its class and by its simple name, under which pushes name it.
/// </summary>
/// <remarks>Takes no lock: register further messages before other threads use it.</remarks>
public static partial class MessageCodec
{
    private const int InitialCapacity = 509;

    private static readonly Dictionary<Type, Func<object, byte[]>> encoders = new(InitialCapacity);
    private static readonly Dictionary<Type, Func<byte[], object>> decoders = new(InitialCapacity);
    private static readonly Dictionary<string, Func<byte[], object>> decodersByName = new(InitialCapacity);
    private static readonly Dictionary<string, Type> typesByName = new(InitialCapacity);

    static MessageCodec() => AddMessages();

    /// <summary>Adds a message from outside the SDK. Entries are never replaced.</summary>
    public static void Register(Type type, Func<object, byte[]> encode, Func<byte[], object> decode) =>
        Add(type, encode, decode);

    /// <summary>The message of that simple name, if there is one.</summary>
    public static Type? Lookup(string? dataType) =>
        dataType is null ? null : typesByName.GetValueOrDefault(dataType);

    public static byte[]? Encode(object? message) =>
        message is null ? null : Find(encoders, message.GetType())(message);

    public static object? Decode(Type type, byte[]? data) => data is null ? null : Find(decoders, type)(data);

    /// <summary>Null also for a name that no message has.</summary>
    public static object? Decode(string? dataType, byte[]? data) =>
        data is not null && dataType is not null && decodersByName.TryGetValue(dataType, out Func<byte[], object>? decode)
            ? decode(data)
            : null;

    public static T? Decode<T>(byte[]? data) => (T?)Decode(typeof(T), data);

    static partial void AddMessages();

    private static void Add(Type type, Func<object, byte[]> encode, Func<byte[], object> decode)
    {
        if (encoders.ContainsKey(type))
        {
            throw new InvalidOperationException($"MessageCodec: type already registered: {type.FullName}");
        }

        if (decodersByName.ContainsKey(type.Name))
        {
            throw new InvalidOperationException($"MessageCodec: type name already registered: {type.Name}");
        }

        encoders.Add(type, encode);
        decoders.Add(type, decode);
        decodersByName.Add(type.Name, decode);
        typesByName.Add(type.Name, type);
    }

    private static TCodec Find<TCodec>(Dictionary<Type, TCodec> codecs, Type type) =>
        codecs.TryGetValue(type, out TCodec? codec)
            ? codec
            : throw new InvalidOperationException($"MessageCodec: unregistered message type: {type.FullName}");
}
