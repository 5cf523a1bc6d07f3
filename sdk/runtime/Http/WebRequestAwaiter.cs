using System.Runtime.CompilerServices;
using Engine.Net;

namespace Tavu;

/// <summary>Lets an async method wait for a web request and go on where that request completes.</summary>
public readonly struct WebRequestAwaiter(WebRequestOperation asyncOp) : INotifyCompletion
{
    public bool IsCompleted => asyncOp.IsDone;

    public void OnCompleted(Action continuation) => asyncOp.Completed += _ => continuation();

    /// <summary>Returns nothing: the outcome is read from the request.</summary>
    public void GetResult()
    {
    }
}

public static class ExtensionMethods
{
    public static WebRequestAwaiter GetAwaiter(this WebRequestOperation asyncOp) => new(asyncOp);
}
