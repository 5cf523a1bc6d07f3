using System.Collections.Concurrent;
using Tavu;

namespace DevServer.Calls;

/// <summary>
/// The backend's services as far as someone has written them: a handler for each route, whatever the transport and
/// the encoding. A handler that throws <see cref="ServiceException"/> answers with that code and error.
/// </summary>
public sealed class ServiceRoutes
{
    private readonly ConcurrentDictionary<string, Func<Call, Task<object?>>> handlers = new();

    /// <summary>Adds the handler of a route, or replaces it.</summary>
    public void On<TArgs, TReply>(string route, Func<TArgs, Call, Task<TReply>> handler) =>
        handlers[route.TrimEnd('/')] = async call => await handler((TArgs)call.ReadArguments(typeof(TArgs))!, call);

    /// <inheritdoc cref="On{TArgs, TReply}(string, Func{TArgs, Call, Task{TReply}})"/>
    public void On<TArgs, TReply>(string route, Func<TArgs, Call, TReply> handler) =>
        On<TArgs, TReply>(route, (args, call) => Task.FromResult(handler(args, call)));

    /// <summary>The encoded reply; whatever goes wrong becomes one too.</summary>
    internal async Task<byte[]> Answer(Call call, long requestID = 0)
    {
        if (!handlers.TryGetValue(call.Route, out Func<Call, Task<object?>>? handler))
        {
            return Refuse(404, $"the stand-in has no handler for {call.Route}");
        }

        try
        {
            return new Reply(0, Data: await handler(call)).Encode(call.Protocol, requestID);
        }
        catch (ServiceException exception)
        {
            return Refuse(exception.Code, exception.Error);
        }
        catch (Exception exception)
        {
            return Refuse(500, exception.Message);
        }

        byte[] Refuse(int code, string? error) => new Reply(code, error).Encode(call.Protocol, requestID);
    }
}
