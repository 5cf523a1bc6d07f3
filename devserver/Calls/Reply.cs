/*
 * Turns the outcome of a call or a pushed message into bytes, as JSON text or as a protobuf
 * message.
 */
using System.Text;
using Tavu;
using Tavu.Scheme;

namespace DevServer.Calls;

/// <summary>The answer to a call, before it is encoded.</summary>
internal sealed record Reply(int Code, string? Error = null, object? Data = null)
{
    /// <summary>
    /// A requestID of 0 marks bytes that answer no numbered request, as for pushes and HTTP calls.
    /// </summary>
    public byte[] Encode(Protocol protocol, long requestID = 0) => protocol == Protocol.Json
        ? Encoding.UTF8.GetBytes(JsonUtils.SerializeObject(
            new Response<object> { Code = Code, Error = Error, RawData = Data, RequestID = requestID }))
        : WireResponseSerializer.SerializeToBytes(
            new WireResponse { Code = Code, Error = Error, Data = MessageCodec.Encode(Data), RequestID = (ulong)requestID });
}
