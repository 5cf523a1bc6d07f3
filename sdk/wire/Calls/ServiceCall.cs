namespace Tavu;

/// <summary>How every method of the generated stubs makes its call.</summary>
internal static class ServiceCall
{
    /// <summary>A plain method. Whatever goes wrong on the way is the fault of the task.</summary>
    public static async Task<Response<T>> XCall<T>(
        IServiceInvoker invoker, string route, object args, CallOption[]? callOptions)
    {
        var options = CallOptions.build(callOptions);
        return await invoker.XCall<T>(route, args, options);
    }

    /// <summary>A routed method; the options may name another resource than the stub.</summary>
    public static async Task<Response<T>> XCall<T>(
        IServiceInvoker invoker, string route, string? resID, object args, CallOption[]? callOptions)
    {
        var options = CallOptions.build(callOptions);
        return await invoker.XCall<T>(route + ResourceOf(options, resID), args, options);
    }

    public static void CallAsync<T>(
        IServiceInvoker invoker, string route, object args, ResponseCallback<T> callback, CallOption[]? callOptions)
    {
        var options = CallOptions.build(callOptions);
        invoker.CallAsync(route, args, callback, options);
    }

    public static void CallAsync<T>(
        IServiceInvoker invoker,
        string route,
        string? resID,
        object args,
        ResponseCallback<T> callback,
        CallOption[]? callOptions)
    {
        var options = CallOptions.build(callOptions);
        invoker.CallAsync(route + ResourceOf(options, resID), args, callback, options);
    }

    private static string? ResourceOf(CallOptions? options, string? resID) =>
        string.IsNullOrEmpty(options?.ResID) ? resID : options.ResID;
}
