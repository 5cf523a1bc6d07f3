using Microsoft.CodeAnalysis.CSharp;
using Tavu.Generator.Schema;

namespace Tavu.Generator.Code;

/// <summary>The client stub of a service.</summary>
internal static class ServiceCode
{
    public static void Write(CodeText code, Service service)
    {
        code.Add("");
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
        foreach (var method in service.Methods)
        {
            WriteMethod(code, $"{service.Package}.{service.Name}.{method.Name}", method);
        }

        code.Close();
    }

    private static void WriteMethod(CodeText code, string route, Method method)
    {
        var parameters = string.Concat(method.Args.Fields.Select(field => $"{field.PropertyType} {Name(field)}, "));
        var values = string.Join(", ", method.Args.Fields.Select(field => $"{field.Property} = {Name(field)}"));
        var args = $"new {method.Args.Name} {{ {values} }}";
        var call = method.IsRouted ? $"Invoker, \"{route}/\", ResID" : $"Invoker, \"{route}\"";
        code.Add("");
        code.Add(method.IsRouted
            ? $"public static string Route{method.Name}(string? resID) => \"{route}/\" + resID;"
            : $"public static string Route{method.Name}() => \"{route}\";");
        code.Add($"""

            public Task<Response<{method.Reply}>> {method.Name}({parameters}params CallOption[]? callOptions) =>
                ServiceCall.XCall<{method.Reply}>({call}, {args}, callOptions);

            public void {method.Name}Async({parameters}ResponseCallback<{method.Reply}> callback, params CallOption[]? callOptions) =>
                ServiceCall.CallAsync({call}, {args}, callback, callOptions);
            """);
    }

    private static string Name(Field field) =>
        SyntaxFacts.GetKeywordKind(field.JsonName) == SyntaxKind.None ? field.JsonName : "@" + field.JsonName;
}
