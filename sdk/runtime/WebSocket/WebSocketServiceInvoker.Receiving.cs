using System.Text;
using System.Text.Json;
using Engine.Net;
using Tavu.Scheme;

namespace Tavu;

public partial class WebSocketServiceInvoker
{
    private const byte JsonStart = (byte)'{';

    private void OnMessage(WebSocketMessage message)
    {
        mIdleTime = 0;
        if (!message.IsText && message.Data is [not JsonStart, ..])
        {
            OnWireResponse(message.Data);
        }
        else
        {
            OnJsonMessage(message);
        }
    }

    private void OnJsonMessage(WebSocketMessage message)
    {
        try
        {
            long requestID = ReadRequestID(message.Data);
            if (requestID >= 1)
            {
                TakePending(requestID)?.onReceived(message.Text);
            }
            else
            {
                OnJsonPush(message.Text);
            }
        }
        catch (Exception exception)
        {
            Log($"{Describe(exception)} {message.Text}");
        }
    }

    private void OnJsonPush(string text)
    {
        Message? message = JsonUtils.DeserializeObject<Response<Message>>(text)!.Data;
        if (string.IsNullOrEmpty(message?.DataType))
        {
            return;
        }

        byte[] data = message.DataBytes ?? [];
        string rawJson = Encoding.UTF8.GetString(data);
        object? payload = MessageCodec.Lookup(message.DataType) is { } type
            ? JsonUtils.DeserializeObject(rawJson, type)
            : null;
        RememberSource(payload);
        FireObject(message.DataType, payload, rawJson, data);
    }

    private void OnWireResponse(byte[] frame)
    {
        try
        {
            WireResponse wire = WireResponseSerializer.Deserialize(frame);
            long requestID = (long)wire.RequestID;
            if (requestID >= 1)
            {
                TakePending(requestID)?.onWire(wire, frame);
            }
            else
            {
                OnProtobufPush(wire);
            }
        }
        catch (Exception exception)
        {
            Log(Describe(exception));
        }
    }

    private void OnProtobufPush(WireResponse wire)
    {
        Message message = MessageSerializer.Deserialize(wire.Data ?? []);
        if (string.IsNullOrEmpty(message.DataType))
        {
            Log("received protobuf push without data type, ignored");
            return;
        }

        string dataType = message.DataType;
        byte[] data = message.DataBytes ?? [];
        object? payload = MessageCodec.Decode(dataType, data);
        RememberSource(payload);
        if (payload is null)
        {
            Log($"received protobuf push with unknown data type: {dataType}");
        }

        Invoke(() =>
        {
            bool wantsText = payload is not null
                && handlers.TryGetValue(dataType, out PushHandler? handler) && handler.ParameterType == typeof(string);
            FireObject(dataType, payload, wantsText ? JsonUtils.SerializeObject(payload) : "", data);
        });
    }

    /// <summary>Reads a JSON frame to its end, so that a cut one is refused, but builds nothing from it.</summary>
    private static long ReadRequestID(ReadOnlySpan<byte> frame)
    {
        var reader = new Utf8JsonReader(frame);
        long requestID = 0L;
        reader.Read();
        if (reader.TokenType != JsonTokenType.StartObject)
        {
            throw new JsonException("a response frame must be a JSON object");
        }

        while (reader.Read() && reader.TokenType == JsonTokenType.PropertyName)
        {
            bool isRequestID = reader.ValueTextEquals("requestID"u8);
            reader.Read();
            if (isRequestID)
            {
                requestID = reader.GetInt64();
            }

            reader.Skip();
        }

        reader.Read();
        return requestID;
    }

    private static string Describe(Exception exception) =>
        $"websocket callback on-message: catch exception: {exception.Message} {exception.StackTrace}";
}
