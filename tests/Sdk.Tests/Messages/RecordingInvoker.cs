/*
 * Replaces the transport below the service stubs, so that tests can look at the call a stub makes.
 * The callback and the task form both go through Answer, which finishes before they return.
 */
using Tavu;

namespace Sdk.Tests.Messages;

/// <summary>Answers every call with code 408 and keeps what it was given.</summary>
internal sealed class RecordingInvoker : ServiceInvoker
{
    public (string Method, object Args, CallOptions? Options) Last { get; private set; }

    public Exception? Fault { get; set; }

    public override void CallAsync<T>(
        string method, object args, ResponseCallback<T> callback, CallOptions? callOptions) =>
        callback(Answer<T>(method, args, callOptions));

    public override void RawCallAsync(
        string method, string body, RawResponseCallback callback, CallOptions? callOptions) =>
        throw new NotSupportedException();

    /// <summary>
    /// With Fault set, Answer throws before there is a task, so the exception leaves XCall itself.
    /// </summary>
    public override Task<Response<T>> XCall<T>(string method, object args, CallOptions? callOptions) =>
        Task.FromResult(Answer<T>(method, args, callOptions));

    private Response<T> Answer<T>(string method, object args, CallOptions? options)
    {
        // Recorded before the throw, so Last also shows a call that failed.
        Last = (method, args, options);
        return Fault is null ? new Response<T> { Code = 408 } : throw Fault;
    }
}
