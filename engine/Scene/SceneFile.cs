/*
 * Turns the JSON text of a scene into objects in a world, as often as Build is called. For a scene
 * loaded as an asset, Read first surveys the fields, so that the assets they name are loaded
 * before anything is built. Each Build then uses a new Builder, which makes all objects inactive,
 * fills their fields in a second pass, places the roots under the parent and activates them. The
 * second pass is needed because a field may refer to an object that stands later in the file. If
 * either pass fails, everything made so far is destroyed.
 */
using System.Text.Json.Nodes;
using Engine.Assets;

namespace Engine;

/// <summary>
/// A scene, or a part of one, as a JSON file: objects with their components' stored fields and their children.
/// Fields refer to scene things by path ("Canvas/Bar:CustomImage"), by a name that only one object has ("#Bar"), or
/// from the object itself on ("./Fill"), and to assets by name. Its objects and their clones hold those assets.
/// </summary>
public sealed class SceneFile : EngineObject
{
    private readonly string m_File;
    private readonly JsonObject m_Json;
    /// <summary>
    /// Becomes the Origin of each object built, which holds it until the object is destroyed; null
    /// for a scene made by Parse.
    /// </summary>
    private readonly SharedAsset? m_Shared;
    /// <summary>
    /// Stays Resources.Load for a scene made by Parse; Read replaces it with the lookup over the
    /// assets it has loaded.
    /// </summary>
    private Func<Type, string, EngineObject?> m_FindAsset = Resources.Load;

    private SceneFile(string file, string text, SharedAsset? shared)
    {
        m_File = file;
        m_Json = StoredReader.Parse(text, file);
        m_Shared = shared;
        // A misspelt key fails here rather than being ignored. A file without "objects" is
        // accepted, and builds nothing.
        if (m_Json.Select(member => member.Key).FirstOrDefault(key => key != "objects") is { } unknown)
        {
            throw new FormatException($"{file}, $: A scene has no \"{unknown}\", only \"objects\".");
        }
    }

    /// <summary>
    /// Parses a scene that isn't loaded as an asset, and so can refer only to packaged assets. The name is for error messages.
    /// </summary>
    public static SceneFile Parse(string text, string name) => new(name, text, shared: null);

    /// <summary>Makes the objects, sets every field, and only then activates them.</summary>
    public IReadOnlyList<SceneObject> Build(World world, Transform? parent = null) => Build(world, parent, static () => { });

    /// <summary>The callback runs once the file can't fail any more, before any component's step.</summary>
    internal IReadOnlyList<SceneObject> Build(World world, Transform? parent, Action beforeActivation)
    {
        ObjectDisposedException.ThrowIf(IsDestroyed, this);
        return new Builder(this, world).Build(parent, beforeActivation);
    }

    /// <summary>
    /// The scene is made first because the survey walks its parsed JSON. Awaiting the assets here
    /// lets Build find them later without waiting.
    /// </summary>
    [AssetReader(".json")]
    private static async Task<SceneFile> Read(AssetFile file)
    {
        var scene = new SceneFile(file.Key, file.Text, file.Shared);
        scene.m_FindAsset = await StoredFile.LoadNamed(file, reader => Survey(scene.m_Json, "objects", reader));
        return scene;
    }

    /// <summary>
    /// Walks the components as a build would, but with no target to fill, so that the reader meets
    /// every field without an object being made. Calls itself for the children.
    /// </summary>
    private static void Survey(JsonObject json, string list, StoredReader reader)
    {
        foreach (JsonObject obj in Objects(json, list, reader))
        {
            foreach (JsonObject component in Objects(obj, "components", reader))
            {
                reader.Fill(TypeOf(component, reader), target: null, component, "type", "enabled");
            }

            Survey(obj, "children", reader);
        }
    }

    /// <summary>
    /// A missing list, or one that is null, counts as empty. Items are checked only as the caller
    /// reaches them, so a bad third item is reported after the first two have been handled.
    /// </summary>
    private static IEnumerable<JsonObject> Objects(JsonObject json, string name, StoredReader reader) => json[name] switch
    {
        null => [],
        JsonArray array => array.Select(item => item as JsonObject ?? throw reader.Error(item ?? array, "An object is expected here.")),
        var other => throw reader.Error(other, $"\"{name}\" must be a list."),
    };

    /// <summary>
    /// Gives an unknown type name the place of its component in the error, which the bare
    /// FormatException lacks.
    /// </summary>
    private static Type TypeOf(JsonObject component, StoredReader reader)
    {
        string name = reader.Read<string>(component, "type")
            ?? throw reader.Error(component, "A component with a \"type\" is expected here.");
        try
        {
            return TypeNames.Find(name, typeof(Component));
        }
        catch (FormatException e)
        {
            throw reader.Error(component, e.Message, e);
        }
    }

    /// <summary>
    /// Serves a single Build call, as its collections are filled and never cleared.
    /// </summary>
    private sealed class Builder(SceneFile scene, World world)
    {
        private readonly List<SceneObject> m_Roots = [];
        private readonly List<SceneObject> m_Made = [];
        private readonly Dictionary<Component, JsonObject> m_Components = [];

        public IReadOnlyList<SceneObject> Build(Transform? parent, Action beforeActivation)
        {
            var active = new List<SceneObject>();
            // This reader is for names, switches and lists only, so its lookup finds nothing;
            // references are resolved by the readers of the second pass.
            var reader = new StoredReader(scene.m_File, (_, _) => null);
            try
            {
                foreach (JsonObject json in Objects(scene.m_Json, "objects", reader))
                {
                    SceneObject root = MakeObject(json, reader);
                    m_Roots.Add(root);
                    // Only noted for now: switching a root on here would run steps before the
                    // fields are set.
                    if (reader.Read(json, "active", true))
                    {
                        active.Add(root);
                    }
                }

                foreach ((Component component, JsonObject json) in m_Components)
                {
                    // The default Transform is replaced when another component requires a subclass, such as UiTransform.
                    Component target = component.IsDestroyed ? component.Owner.Transform : component;
                    // Each component gets its own reader, since paths such as "./Fill" start from
                    // the object that carries it.
                    new StoredReader(scene.m_File, (type, name) => Find(component, name, type)).Fill(target, json, "type", "enabled");
                }

                foreach (SceneObject root in m_Roots)
                {
                    root.Transform.MarkChanged();
                    if (parent != null)
                    {
                        root.Transform.SetParent(parent, keepWorldPlacement: false);
                    }
                }
            }
            catch
            {
                // Goes through m_Made, not m_Roots: a root is listed only once its whole tree is
                // made, so a failure halfway leaves objects that no root leads to. Those already
                // destroyed with their parent ignore the second call.
                m_Made.ForEach(o => o.DestroyNow());
                throw;
            }

            // Outside the try, as component steps run from here on and the build is no longer
            // undone. Inactive roots are returned too.
            beforeActivation();
            world.ActivateNew(active);
            return m_Roots;
        }

        private SceneObject MakeObject(JsonObject json, StoredReader reader)
        {
            string? unknown = json.Select(m => m.Key)
                .FirstOrDefault(k => k is not ("name" or "active" or "layer" or "components" or "children"));
            if (unknown != null)
            {
                throw reader.Error(json, $"Scene objects have no \"{unknown}\".");
            }

            string name = reader.Read<string>(json, "name") ?? throw reader.Error(json, "The object has no name.");
            var obj = new SceneObject(world, name, active: false, scene.m_Shared);
            // Listed before anything else can throw, so that a failure below still cleans it up.
            m_Made.Add(obj);
            obj.Layer = reader.Read<int>(json, "layer");
            foreach (JsonObject item in Objects(json, "components", reader))
            {
                MakeComponent(obj, item, reader);
            }

            foreach (JsonObject item in Objects(json, "children", reader))
            {
                SceneObject child = MakeObject(item, reader);
                // Parented first: the object above is still inactive, so switching the child on
                // runs no step.
                child.Transform.SetParent(obj.Transform, keepWorldPlacement: false);
                child.SetActive(reader.Read(item, "active", true));
            }

            return obj;
        }

        private void MakeComponent(SceneObject obj, JsonObject json, StoredReader reader)
        {
            Type type = TypeOf(json, reader);
            bool isEnabled = reader.Read(json, "enabled", true);
            try
            {
                // If another component's [Requires] has already added one of this type, use that one.
                Component component = obj.Components.FirstOrDefault(c => c.GetType() == type && !m_Components.ContainsKey(c))
                    ?? obj.Attach(type);
                component.Enabled = isEnabled;
                // Also marks the component as taken, so that a second entry of the same type
                // doesn't overwrite it but attaches another.
                m_Components.Add(component, json);
            }
            catch (Exception e) when (e is ArgumentException or InvalidOperationException)
            {
                // Attach throws these for a type that can't be carried or is allowed only once,
                // and Add throws for a second entry that comes back to the same Transform.
                throw reader.Error(json, e.Message, e);
            }
        }

        /// <summary>
        /// Resolves one reference. "Bar:CustomImage" gives that component of Bar; a plain "Bar"
        /// gives the object itself for a field of type SceneObject or EngineObject, and otherwise
        /// its first component that fits the field's type. Asset names are passed on whole, colons
        /// included.
        /// </summary>
        private EngineObject? Find(Component from, string path, Type type)
        {
            if (!StoredReader.IsInScene(type))
            {
                return scene.m_FindAsset(type, path);
            }

            string[] parts = path.Split(':', 2);
            SceneObject? obj = FindObject(from.Owner, parts[0]);
            if (obj == null || type == typeof(SceneObject) || (type == typeof(EngineObject) && parts.Length == 1))
            {
                return obj;
            }

            return obj.GetComponent(parts.Length == 2 ? TypeNames.Find(parts[1], type) : type);
        }

        /// <summary>
        /// Searches only the objects of this build, never the rest of the world. It relies on
        /// m_Roots being complete, which holds because references are resolved in the second pass.
        /// </summary>
        private SceneObject? FindObject(SceneObject from, string path)
        {
            if (path is ['#', .. var name])
            {
                // No match gives null, but two or more are an error, as the choice would be
                // arbitrary.
                SceneObject[] matches = [.. m_Roots.SelectMany(r => r.SelfAndDescendants()).Where(o => o.Name == name)];
                return matches.Length <= 1
                    ? matches.FirstOrDefault()
                    : throw new FormatException($"{matches.Length} objects are named \"{name}\".");
            }

            if (path == ".")
            {
                return from;
            }

            if (path.StartsWith("./", StringComparison.Ordinal))
            {
                return from.Transform.Find(path[2..])?.Owner;
            }

            return World.Find(m_Roots, path);
        }
    }
}
