using System.Collections.Concurrent;
using System.Reflection;

namespace Engine.Assets;

/// <summary>A row of the one table of readers: how a kind of asset is made from files with one ending.</summary>
internal sealed record AssetReader(Type Kind, string Ending, MethodInfo Method)
{
    private const BindingFlags Statics = BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    private static readonly ConcurrentDictionary<Type, AssetReader[]> s_ByType = new();

    /// <summary>Only an asynchronous reader can load other assets.</summary>
    public bool MayNameOthers => Method.ReturnType.IsAssignableTo(typeof(Task));

    /// <summary>The readers that make this type, in the order in which their endings are tried.</summary>
    /// <exception cref="NotSupportedException">There is none.</exception>
    public static AssetReader[] Of(Type type) =>
        s_ByType.GetOrAdd(type, static t => [.. Find(t).OrderByDescending(r => r.Ending.Count('.'))]) is [_, ..] readers
            ? readers
            : throw new NotSupportedException($"Nothing reads a {type.Name} from a file.");

    public async Task<EngineObject> Read(AssetFile file)
    {
        object? made = Method.Invoke(null, BindingFlags.DoNotWrapExceptions, null, [file], null);
        if (made is Task task)
        {
            await task;
            made = Method.ReturnType.GetProperty(nameof(Task<>.Result))!.GetValue(task);
        }

        return made as EngineObject ?? throw new InvalidOperationException($"{Method.DeclaringType}.{Method.Name} made no asset.");
    }

    private static IEnumerable<AssetReader> Find(Type type)
    {
        for (Type? owner = type; owner != null && owner != typeof(EngineObject); owner = owner.BaseType)
        {
            foreach (MethodInfo method in owner.GetMethods(Statics))
            {
                Type made = method.ReturnType.GenericTypeArguments is [var result] ? result : method.ReturnType;

                // The reader fits if it makes the requested type or a subtype, or is a base class's reader for any subclass.
                Type? kind = made.IsAssignableTo(type) ? made : type.IsAssignableTo(made) && !type.IsAbstract ? type : null;
                if (kind != null && method.GetCustomAttribute<AssetReaderAttribute>() is { } mark)
                {
                    foreach (string ending in mark.Endings)
                    {
                        yield return new AssetReader(kind, ending, method);
                    }
                }
            }
        }
    }
}
