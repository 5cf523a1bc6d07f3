namespace Tavu;

/// <summary>Carries the calls of the service stubs to the backend.</summary>
public interface IServiceInvoker
{
    void CallAsync<T>(string method, object args, ResponseCallback<T> callback, CallOptions? callOptions);

    /// <summary>Sends arguments that are JSON text already and answers with the reply's JSON text.</summary>
    void RawCallAsync(string method, string body, RawResponseCallback callback, CallOptions? callOptions);

    /// <summary>A failed call is a response whose code is not 0, never a fault of the task.</summary>
    Task<Response<T>> XCall<T>(string method, object args, CallOptions? callOptions);
}
