using System.Diagnostics;
using System.Globalization;
using System.Net;
using System.Text;
using Engine.Net;
using Tavu.Scheme;
using WebRequest = Engine.Net.WebRequest;

namespace Tavu;

/// <summary>Sends each call as one HTTP request. It keeps no connection and receives no pushes.</summary>
public class HttpServiceInvoker : ServiceInvoker
{
    /// <summary>Removes every event handler. Calls in flight go on.</summary>
    public void Shutdown() => Clear();

    /// <summary>Never fails: every fault becomes a response.</summary>
    public override async Task<Response<T>> XCall<T>(string method, object args, CallOptions? callOptions)
    {
        if (ResolveProtocol(callOptions) == Protocol.Protobuf)
        {
            return await XCallProtobuf<T>(method, args, callOptions);
        }

        try
        {
            string text = await postJson(method, JsonUtils.SerializeObject(args), callOptions);
            return JsonUtils.DeserializeObject<Response<T>>(text) ?? Failure<T>(500, "[SDK] empty response");
        }
        catch (Exception exception)
        {
            return Failure<T>(500, $"[SDK] {exception.Message}");
        }
    }

    /// <summary>The callback runs on a worker thread.</summary>
    public override void CallAsync<T>(
        string method, object args, ResponseCallback<T> callback, CallOptions? callOptions) =>
        Deliver(XCall<T>(method, args, callOptions), callback.Invoke);

    /// <inheritdoc cref="CallAsync{T}"/>
    public override void RawCallAsync(
        string method, string body, RawResponseCallback callback, CallOptions? callOptions) =>
        Deliver(PostOrFail(method, body, callOptions), callback.Invoke);

    /// <summary>Answers with the reply's body, or with the JSON text of a failed response.</summary>
    public async Task<string> postJson(string method, string payload, CallOptions? callOptions)
    {
        long start = Stopwatch.GetTimestamp();
        using WebRequest request = Form(method, Encoding.UTF8.GetBytes(payload), "application/json", callOptions);
        await request.Send();

        string text = request.Text;
        OnPostInvoke?.Invoke(method, payload, text, Stopwatch.GetElapsedTime(start));
        return request.ResponseCode == 200
            ? text
            : JsonUtils.SerializeObject(request.ResponseCode < 1
                ? Unanswered<string>(request)
                : Failure<string>(request.ResponseCode, request.Error));
    }

    private static void Deliver<T>(Task<T> call, Action<T> callback) => call.ContinueWith(
        finished =>
        {
            try
            {
                callback(finished.Result);
            }
            catch (Exception exception)
            {
                // On a worker thread nobody else would hear of it.
                Console.WriteLine(exception);
            }
        },
        TaskScheduler.Default);

    private async Task<string> PostOrFail(string method, string body, CallOptions? callOptions)
    {
        try
        {
            return await postJson(method, body, callOptions);
        }
        catch (Exception exception)
        {
            return JsonUtils.SerializeObject(Failure<string>(500, $"[SDK] {exception.Message}"));
        }
    }

    private static Response<T> Failure<T>(int code, string error) => new() { Code = code, Error = error };

    /// <summary>No status came, and code 0 would read as success.</summary>
    private static Response<T> Unanswered<T>(WebRequest request) =>
        Failure<T>(request.Outcome == WebRequestOutcome.TimedOut ? 408 : 500, $"[SDK] {request.Error}");

    private static bool IsProtobufMediaType(string? mediaType) =>
        mediaType is "application/x-protobuf" or "application/protobuf" or "application/vnd.google.protobuf";

    private async Task<Response<T>> XCallProtobuf<T>(string method, object args, CallOptions? callOptions)
    {
        long start = Stopwatch.GetTimestamp();
        byte[] sent = [];
        byte[] received = [];
        Response<T> response;
        try
        {
            sent = MessageCodec.Encode(args) ?? [];
            using WebRequest request = Form(method, sent, "application/x-protobuf", callOptions);
            await request.Send();

            received = request.Data;
            response = ReadProtobuf<T>(request);
        }
        catch (Exception exception)
        {
            response = Failure<T>(500, $"[SDK] {exception.Message}");
        }

        try
        {
            OnPostInvoke?.Invoke(
                method,
                Convert.ToBase64String(sent),
                Convert.ToBase64String(received),
                Stopwatch.GetElapsedTime(start));
        }
        catch (Exception exception)
        {
            Log($"post-invoke hook failed: {exception.Message}");
        }

        return response;
    }

    private static Response<T> ReadProtobuf<T>(WebRequest request)
    {
        if (request.ResponseCode < 1)
        {
            return Unanswered<T>(request);
        }

        if (request.ResponseCode != 200)
        {
            return Failure<T>(request.ResponseCode, request.Text);
        }

        string? mediaType = request.GetResponseHeader("Content-Type");
        return IsProtobufMediaType(mediaType)
            ? FromWireResponse<T>(WireResponseSerializer.Deserialize(request.Data))
            : Failure<T>(
                500,
                $"[SDK] unexpected response content-type: {mediaType}, the server may not support protobuf");
    }

    private WebRequest Form(string method, byte[] body, string contentType, CallOptions? callOptions)
    {
        var request = new WebRequest("POST", ApiURL(WebUtility.UrlEncode(method)))
        {
            Body = body,
            MaxResponseBytes = MaxReceivedBytes,
            TimeoutSeconds = Math.Max(callOptions?.TimeoutMS ?? 0, 0) / 1000,
        };
        request.SetHeader("Content-Type", contentType);
        request.SetHeader("Authorization", $"Bearer {Token}");
        foreach ((string name, string value) in callOptions?.Headers ?? new Dictionary<string, string>())
        {
            request.SetHeader("Velk-" + name, WebUtility.UrlEncode(value));
        }

        if (callOptions is { SUID: >= 1 })
        {
            request.SetHeader("Velk-Claims-Suid", callOptions.SUID.ToString(CultureInfo.InvariantCulture));
        }

        return request;
    }
}
