/*
 * Checks what the generated FileService stub hands to its invoker: the method name with its route,
 * the arguments and the folded options. A RecordingInvoker answers at once, so its Last can be
 * read as soon as a call returns. The tests cover the task form and the callback form, and where
 * the two differ when a call fails.
 */
using Tavu;
using Tavu.Scheme;

namespace Sdk.Tests.Messages;

public class ServiceStubTests
{
    private readonly RecordingInvoker invoker = new();

    /// <summary>
    /// GetEndpoint ignores both resources in its name: neither the stub's "R" nor the option's "S"
    /// is appended, though "S" still reaches the invoker in the options.
    /// </summary>
    [Fact]
    public async Task APlainMethodHasOneRoute()
    {
        Response<GetEndpointReply> response = await new FileService(invoker, "R").GetEndpoint(CallOptions.WithResID("S"));

        Assert.Equal(408, response.Code);
        Assert.Equal("file.FileService.GetEndpoint", invoker.Last.Method);
        Assert.IsType<GetEndpointArgs>(invoker.Last.Args);
        Assert.Equal("S", invoker.Last.Options!.ResID);
    }

    /// <summary>
    /// A resource in the options wins over the stub's, an empty one counts as none and falls back
    /// to "R", and without either the route still ends in its slash. A call without options passes
    /// null, not an empty object.
    /// </summary>
    [Fact]
    public async Task ARoutedMethodGoesToTheResourceOfTheOptionsOrTheStub()
    {
        var files = new FileService(invoker, "R");
        Assert.Equal("file.FileService.ListFiles/", await Route(new FileService(invoker)));
        Assert.Equal("file.FileService.ListFiles/R", await Route(files));
        Assert.Null(invoker.Last.Options);
        Assert.Equal("file.FileService.ListFiles/R", await Route(files, CallOptions.WithResID("")));
        Assert.Equal("file.FileService.ListFiles/S", await Route(files, CallOptions.WithResID("S")));
        Assert.Equal("file.FileService.ListFiles/S", FileService.RouteListFiles("S"));

        ListFilesArgs args = Assert.IsType<ListFilesArgs>(invoker.Last.Args);
        Assert.Equal(("p", "", 50), (args.PathPrefix, args.StartAfter, args.Limit));

        async Task<string> Route(FileService service, params CallOption[] options)
        {
            await service.ListFiles("p", "", 50, options);
            return invoker.Last.Method;
        }
    }

    [Fact]
    public void TheCallbackFormMakesTheSameCall()
    {
        Response<StatFileReply>? answer = null;
        new FileService(invoker, "R").StatFileAsync("p", response => answer = response, CallOptions.WithTimeout(5));

        Assert.Equal(408, answer!.Code);
        Assert.Equal("file.FileService.StatFile/R", invoker.Last.Method);
        Assert.Equal(5, invoker.Last.Options!.TimeoutMS);
    }

    [Fact]
    public async Task OnlyTheCallbackFormRaisesAtTheCall()
    {
        invoker.Fault = new InvalidOperationException("broken");
        var files = new FileService(invoker);

        // The call itself must not throw. The fault shows only when the task is awaited, while
        // GetEndpointAsync throws it directly.
        Task<Response<GetEndpointReply>> call = files.GetEndpoint();
        Assert.Same(invoker.Fault, await Assert.ThrowsAsync<InvalidOperationException>(() => call));
        Assert.Same(invoker.Fault, Assert.Throws<InvalidOperationException>(() => files.GetEndpointAsync(_ => { })));

        var unbound = new FileService(null!);
        int folded = 0;
        call = unbound.GetEndpoint(_ => folded++);
        await Assert.ThrowsAsync<NullReferenceException>(() => call);
        Assert.Throws<NullReferenceException>(() => unbound.GetEndpointAsync(_ => { }, _ => folded++));
        // Both calls fail on the null invoker, but each has applied its option by then, so options
        // are folded before the invoker is used.
        Assert.Equal(2, folded);
    }
}
