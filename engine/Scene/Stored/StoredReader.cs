/*
 * Turns JSON into values for the stored fields of objects. Parse makes the tree, Fill matches its
 * members to fields, and Read wraps Convert, which picks a conversion by the field's type and
 * comes back to Read or Fill for nested values. The same path serves two passes: with Wanted set,
 * references are only noted and read as null; without it, they are resolved through find. Errors
 * gain the file and the JSON path at the innermost Read and pass the outer ones unchanged.
 */
using System.Collections;
using System.Numerics;
using System.Reflection;
using System.Runtime.InteropServices;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;

namespace Engine;

/// <summary>Fills marked fields from JSON. Whatever doesn't fit is an error that names the file and the place.</summary>
/// <param name="file">For messages.</param>
/// <param name="find">Gives the asset or the thing of the scene that a name stands for.</param>
internal sealed class StoredReader(string file, Func<Type, string, EngineObject?> find)
{
    private static readonly JsonDocumentOptions s_Options = new()
    {
        CommentHandling = JsonCommentHandling.Skip,
        AllowTrailingCommas = true,
        AllowDuplicateProperties = false,
    };

    // Otherwise a misspelt member would silently leave its field at zero.
    private static readonly JsonSerializerOptions s_PlainOptions = new()
    {
        IncludeFields = true,
        UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow,
    };

    /// <summary>Set for the survey pass: asset names aren't resolved, but collected here, each with a JSON node that names it.</summary>
    public Dictionary<(Type Type, string Name), JsonNode>? Wanted { get; init; }

    /// <summary>Whether a name for this type means a thing of the scene, not an asset.</summary>
    public static bool IsInScene(Type type) =>
        type == typeof(SceneObject) || type == typeof(EngineObject) || type.IsAssignableTo(typeof(Component));

    /// <summary>Parses a file's text; the file's name is for error messages.</summary>
    public static JsonObject Parse(string text, string file)
    {
        try
        {
            // Text such as [1] or null isn't an object. The exception thrown here has no line
            // number, so the first filter searches for a repeated key, finds none, and the second
            // catch adds the file's name.
            return JsonNode.Parse(text, documentOptions: s_Options) as JsonObject
                ?? throw new JsonException("An object in { } is expected.");
        }
        catch (JsonException e) when (e.LineNumber == null && FindRepeatedKey(text) is { } path)
        {
            // The parser tells the line of every mistake but this one.
            throw new FormatException($"{file}, {path}: The key is there twice.", e);
        }
        catch (Exception e) when (e is JsonException or InvalidOperationException)
        {
            // InvalidOperationException comes from a name with an unpaired surrogate.
            throw new FormatException($"{file}: {e.Message}", e);
        }
    }

    /// <summary>A member that may be missing.</summary>
    public T? Read<T>(JsonObject json, string name, T? fallback = default) =>
        json[name] is { } value ? (T?)Read(value, typeof(T), json, name) : fallback;

    /// <summary>Reads every member of the object but those named; a member without a field is an error.</summary>
    public void Fill(object target, JsonObject json, params ReadOnlySpan<string> except) => Fill(target.GetType(), target, json, except);

    /// <summary>Without a target, the members are only read.</summary>
    public void Fill(Type type, object? target, JsonObject json, params ReadOnlySpan<string> except)
    {
        StoredField[] fields = StoredFields.Of(type);
        foreach ((string name, JsonNode? value) in json)
        {
            if (except.Contains(name))
            {
                continue;
            }

            // Base fields come first in the array, so searching from the end lets a derived type's
            // field win over a base field of the same name.
            int index = Array.FindLastIndex(fields, f => f.Name == name);
            if (index < 0)
            {
                throw Error(json, $"{type.Name} has no field \"{name}\" to set.");
            }

            FieldInfo field = fields[index].Info;
            // Read even without a target, because reading is what collects the names in Wanted and
            // finds misfits.
            object? read = Read(value, field.FieldType, json, name);
            if (target != null)
            {
                field.SetValue(target, read);
            }
        }
    }

    public FormatException Error(JsonNode? place, string message, Exception? inner = null) =>
        new($"{file}, {place?.GetPath() ?? "$"}: {message}", inner);

    /// <summary>
    /// Parses again with repeated keys allowed and returns the path of the first one, or null. Each
    /// object has its own set of seen names: {"a":1,"b":{"c":1,"c":2}} gives $.b.c.
    /// </summary>
    private static string? FindRepeatedKey(string text)
    {
        return RepeatedIn(JsonElement.Parse(text, s_Options with { AllowDuplicateProperties = true }), "$").FirstOrDefault();

        static IEnumerable<string> RepeatedIn(JsonElement json, string path)
        {
            HashSet<string> seen = [];
            return json.ValueKind switch
            {
                JsonValueKind.Array => json.EnumerateArray().SelectMany((item, i) => RepeatedIn(item, $"{path}[{i}]")),
                JsonValueKind.Object => json.EnumerateObject()
                    .SelectMany(m => seen.Add(m.Name) ? RepeatedIn(m.Value, $"{path}.{m.Name}") : [$"{path}.{m.Name}"]),
                _ => [],
            };
        }
    }

    private object? Read(JsonNode? value, Type type, JsonNode parent, string name)
    {
        try
        {
            // A FormatException that starts with the file's name already tells the place, so the
            // filter below lets it through; anything else is wrapped once. A JSON null has no node
            // to give a path, hence the parent.
            return Convert(value, type);
        }
        catch (Exception e) when (e is not FormatException || !e.Message.StartsWith(file, StringComparison.Ordinal))
        {
            throw Error(value ?? parent, $"\"{name}\" can't be read as {type.Name}. {e.Message}", e);
        }
    }

    private object? Convert(JsonNode? value, Type type)
    {
        Type? underlying = Nullable.GetUnderlyingType(type);
        if (value == null)
        {
            // Null suits classes and nullable values; for a plain int or struct it is an error.
            return type.IsValueType && underlying == null ? throw new FormatException("A value is missing.") : null;
        }

        type = underlying ?? type;
        if (type.IsAssignableTo(typeof(EngineObject)))
        {
            return ReadReference(value, type);
        }

        if (type.IsEnum)
        {
            // Names must match in case; numbers are taken without a check that the enum defines
            // them.
            return value.GetValueKind() == JsonValueKind.String
                ? Enum.Parse(type, value.GetValue<string>())
                : Enum.ToObject(type, value.GetValue<int>());
        }

        if (type == typeof(Color))
        {
            // Floats has refused other lengths, so the pattern matches and the null arm isn't
            // reached. Three numbers leave a empty and alpha becomes 1.
            return value is JsonArray
                ? Floats(value, 3, 4) is [var r, var g, var b, .. var a] ? new Color(r, g, b, a is [var alpha] ? alpha : 1) : null
                : Color.Parse(value.GetValue<string>());
        }

        if (type == typeof(Vector2))
        {
            return new Vector2(Floats(value, 2));
        }

        if (type == typeof(Vector3))
        {
            // Most of the game is flat: a third number is only needed for depth.
            return Floats(value, 2, 3) is [var x, var y, .. var rest] ? new Vector3(x, y, rest is [var z] ? z : 0) : null;
        }

        if (type == typeof(Vector4))
        {
            return new Vector4(Floats(value, 4));
        }

        if (type == typeof(Quaternion))
        {
            // Degrees: one number turns in the screen's plane.
            float[] degrees = value is JsonArray ? Floats(value, 3) : [0, 0, value.GetValue<float>()];
            // The file's order is x, y, z, but the method wants yaw (y), pitch (x), roll (z),
            // hence the indices 1, 0, 2. A lone 90 becomes [0, 0, 90], a quarter turn about z.
            return Quaternion.CreateFromYawPitchRoll(
                float.DegreesToRadians(degrees[1]), float.DegreesToRadians(degrees[0]), float.DegreesToRadians(degrees[2]));
        }

        if (type == typeof(Rect))
        {
            return Floats(value, 4) is [var x, var y, var width, var height] ? new Rect(x, y, width, height) : null;
        }

        // A matrix written as an object goes on to the deserializer at the end, which reads it by
        // member names.
        if (type == typeof(Matrix4x4) && value is JsonArray)
        {
            // Row by row, M11 to M44.
            return MemoryMarshal.Cast<float, Matrix4x4>(Floats(value, 16).AsSpan())[0];
        }

        // Has to come before the list case: arrays implement IList<> too, but can't be created
        // without a length.
        if (type.IsArray)
        {
            Type element = type.GetElementType()!;
            JsonArray items = value.AsArray();
            var array = Array.CreateInstance(element, items.Count);
            for (int i = 0; i < items.Count; i++)
            {
                array.SetValue(Read(items[i], element, items, $"[{i}]"), i);
            }

            return array;
        }

        if (CollectionElement(type, typeof(IDictionary<,>)) is [_, var entry])
        {
            var map = (IDictionary)Activator.CreateInstance(type)!;
            foreach ((string key, JsonNode? item) in value.AsObject())
            {
                // The key is added as a string, so the dictionary's key type must accept one.
                map.Add(key, Read(item, entry, value, key));
            }

            return map;
        }

        if (CollectionElement(type, typeof(IList<>)) is [var listed])
        {
            var list = (IList)Activator.CreateInstance(type)!;
            foreach (JsonNode? item in value.AsArray())
            {
                // The count before adding is the item's index, for messages.
                list.Add(Read(item, listed, value, $"[{list.Count}]"));
            }

            return list;
        }

        if (type.IsDefined(typeof(StorableAttribute), inherit: true))
        {
            // A struct stays in this box while Fill sets its fields, so the filled box is what the
            // caller stores.
            object record = Activator.CreateInstance(type, nonPublic: true)!;
            Fill(record, value.AsObject());
            // In the survey pass references are still null, so wiring can only be checked in the
            // second.
            if (Wanted == null && record is EngineEventBase wired)
            {
                wired.CheckWiring();
            }

            return record;
        }

        return value.Deserialize(type, s_PlainOptions);
    }

    /// <summary>
    /// Takes a plain name, or an object with "resource" and an optional "type" that narrows the
    /// field's type. Without "type", the field's own type name is looked up.
    /// </summary>
    private EngineObject? ReadReference(JsonNode value, Type type)
    {
        string name;
        if (value is JsonObject resource)
        {
            type = TypeNames.Find(Read(resource, "type", type.Name)!, type);
            name = Read<string>(resource, "resource") ?? throw new FormatException("The name of the \"resource\" is missing.");
        }
        else
        {
            name = value.GetValue<string>();
        }

        if (Wanted == null)
        {
            return find(type, name) ?? throw new FormatException($"There is no {type.Name} \"{name}\".");
        }

        if (!IsInScene(type))
        {
            // Things of the scene aren't loaded from files, so only assets are noted. TryAdd keeps
            // the first node that names an asset, and a load error points there.
            Wanted.TryAdd((type, name), value);
        }

        return null;
    }

    /// <summary>
    /// Without most, the count must be exactly least: (4) takes four numbers, (2, 3) takes two or
    /// three.
    /// </summary>
    private static float[] Floats(JsonNode value, int least, int most = 0)
    {
        float[] numbers = [.. value.AsArray().Select(v => v!.GetValue<float>())];
        return numbers.Length >= least && numbers.Length <= Math.Max(least, most)
            ? numbers
            : throw new FormatException($"{least} numbers are needed, not {numbers.Length}.");
    }

    /// <summary>
    /// Gives [int] for List&lt;int&gt; with IList&lt;&gt;, and null if nothing matches.
    /// GetInterfaces leaves out the type itself, so a field declared as IList&lt;int&gt; isn't
    /// matched.
    /// </summary>
    private static Type[]? CollectionElement(Type type, Type collection) =>
        type.GetInterfaces().FirstOrDefault(i => i.IsGenericType && i.GetGenericTypeDefinition() == collection)?.GetGenericArguments();
}
