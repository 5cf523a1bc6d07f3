/*
 * Generates a service's client class: a constructor pair, the invoker and resource id, and a group
 * of members for every method. WriteMethod turns a method's argument fields into parameters and
 * gathers them again into the request object, then adds a route helper, an awaitable form and a
 * callback form. Both forms share the same route and arguments and differ in the ServiceCall
 * method they use. WriteComment and Describe word the documentation.
 */
using Microsoft.CodeAnalysis.CSharp;
using Tavu.Generator.Schema;

namespace Tavu.Generator.Code;

/// <summary>The client stub of a service.</summary>
internal static class ServiceCode
{
    public static void Write(CodeText code, Service service)
    {
        code.Add("");
        code.AddSummary(service.Comment);
        code.Open($"public class {service.Name}(ServiceInvoker invoker, string? resID) : IService");
        code.Add($$"""
            public {{service.Name}}(ServiceInvoker invoker)
                : this(invoker, null)
            {
            }

            public ServiceInvoker Invoker { get; } = invoker;

            /// <summary>Ends the routes of routed methods, unless a call's options name another.</summary>
            public string? ResID { get; } = resID;
            """);
        foreach (Method method in service.Methods)
        {
            // The route is the package, service and method joined by dots, and it goes into the
            // generated code as a literal.
            WriteMethod(code, $"{service.Package}.{service.Name}.{method.Name}", method);
        }

        code.Close();
    }

    private static void WriteMethod(CodeText code, string route, Method method)
    {
        // Every parameter brings its own trailing comma, because callOptions or the callback
        // follows. A field uid of type long gives "long uid, ", and a method without fields gives
        // nothing.
        string parameters = string.Concat(method.Args.Fields.Select(field => $"{field.PropertyType} {Name(field)}, "));
        string values = string.Join(", ", method.Args.Fields.Select(field => $"{field.Property} = {Name(field)}"));
        string args = $"new {method.Args.Name} {{ {values} }}";
        // A routed method passes its route with a closing slash, and ResID as a further argument;
        // any other passes the bare route. The Route helper below has to build the same text.
        string call = method.IsRouted ? $"Invoker, \"{route}/\", ResID" : $"Invoker, \"{route}\"";
        code.Add("");
        code.Add($"/// <summary>The route of <see cref=\"{method.Name}\"/>: {Describe(route, method)}.</summary>");
        code.Add(method.IsRouted
            ? $"public static string Route{method.Name}(string? resID) => \"{route}/\" + resID;"
            : $"public static string Route{method.Name}() => \"{route}\";");
        WriteComment(code, route, method, $"Await it; <see cref=\"{method.Name}Async\"/> is the form with a callback.");
        code.Add($"""
            public Task<Response<{method.Reply}>> {method.Name}({parameters}params CallOption[]? callOptions) =>
                ServiceCall.XCall<{method.Reply}>({call}, {args}, callOptions);
            """);
        WriteComment(code, route, method, $"Answers through the callback and is not awaitable; <see cref=\"{method.Name}\"/> is.");
        // The callback stands before callOptions, since C# wants a params parameter last.
        code.Add($"""
            public void {method.Name}Async({parameters}ResponseCallback<{method.Reply}> callback, params CallOption[]? callOptions) =>
                ServiceCall.CallAsync({call}, {args}, callback, callOptions);
            """);
    }

    private static void WriteComment(CodeText code, string route, Method method, string form)
    {
        // Without a comment the text would start with the space that separates the two parts, so
        // it is trimmed.
        string purpose = $"{CodeText.Escape(method.Comment)} {form}".TrimStart();
        string source = method.IsRouted ? """: <see cref="ResID"/>, or that of <see cref="CallOptions.WithResID"/>""" : "";
        code.Add("");
        code.Add($"/// <summary>{purpose} Route: {Describe(route, method)}{source}.</summary>");
        foreach (Field field in method.Args.Fields.Where(field => field.Description.Length > 0))
        {
            // The plain name is right here even for a keyword: documentation names a parameter
            // without its @.
            code.Add($"/// <param name=\"{field.JsonName}\">{CodeText.Escape(field.Description)}</param>");
        }
    }

    private static string Describe(string route, Method method) =>
        method.IsRouted ? $"<c>{route}/</c> and a resource id" : $"<c>{route}</c>, without a resource id";

    private static string Name(Field field) =>
        SyntaxFacts.GetKeywordKind(field.JsonName) == SyntaxKind.None ? field.JsonName : "@" + field.JsonName;
}
