using System.Text.Json;
using System.Text.Json.Nodes;

namespace Engine;

/// <summary>
/// A scene, or a part of one, as a JSON file: objects with their components' stored fields and their children.
/// Fields refer to scene things by path ("Canvas/Bar:CustomImage"), by a name that only one object has ("#Bar"), or
/// from the object itself on ("./Fill"), and to assets by resource name.
/// </summary>
public sealed class SceneFile
{
    private readonly string m_File;
    private readonly JsonObject m_Json;

    private SceneFile(string file, JsonObject json)
    {
        m_File = file;
        m_Json = json;
    }

    public static SceneFile Read(string file) => Parse(File.ReadAllText(file), file);

    /// <summary>The name stands in error messages.</summary>
    public static SceneFile Parse(string text, string name) => new(name, StoredReader.Parse(text, name));

    /// <summary>Makes the objects, sets every field, and only then activates them.</summary>
    public IReadOnlyList<SceneObject> Build(World world, Transform? parent = null) => Build(world, parent, static () => { });

    /// <summary>The call comes when nothing in the file can fail any more, and no step has run yet.</summary>
    internal IReadOnlyList<SceneObject> Build(World world, Transform? parent, Action beforeActivation)
    {
        var builder = new Builder(this, world);
        return builder.Build(parent, beforeActivation);
    }

    private sealed class Builder(SceneFile scene, World world)
    {
        private readonly List<SceneObject> m_Roots = [];
        private readonly List<SceneObject> m_Made = [];
        private readonly Dictionary<Component, JsonObject> m_Components = [];

        public IReadOnlyList<SceneObject> Build(Transform? parent, Action beforeActivation)
        {
            var active = new List<SceneObject>();
            var reader = new StoredReader(scene.m_File, (_, _) => null);
            try
            {
                foreach (JsonNode? json in Array(scene.m_Json, "objects", reader))
                {
                    SceneObject root = MakeObject(json, reader);
                    m_Roots.Add(root);
                    if (reader.Read(json!.AsObject(), "active", true))
                    {
                        active.Add(root);
                    }
                }

                foreach ((Component component, JsonObject json) in m_Components)
                {
                    // The place that an object is born with gives way to the kind that another component needs.
                    Component target = component.IsDestroyed ? component.Owner.Transform : component;
                    new StoredReader(scene.m_File, (path, type) => Find(component, path, type)).Fill(target, json, "type", "enabled");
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
                m_Made.ForEach(o => o.DestroyNow());
                throw;
            }

            beforeActivation();
            world.ActivateNew(active);
            return m_Roots;
        }

        private static IEnumerable<JsonNode?> Array(JsonObject json, string name, StoredReader reader) => json[name] switch
        {
            null => [],
            JsonArray array => array,
            var other => throw reader.Error(other, $"\"{name}\" must be a list."),
        };

        private SceneObject MakeObject(JsonNode? node, StoredReader reader)
        {
            if (node is not JsonObject json)
            {
                throw reader.Error(node, "An object is expected here.");
            }

            string? unknown = json.Select(m => m.Key).FirstOrDefault(k => k is not ("name" or "active" or "layer" or "components" or "children"));
            if (unknown != null)
            {
                throw reader.Error(json, $"Scene objects have no \"{unknown}\".");
            }

            string name = reader.Read<string>(json, "name") ?? throw reader.Error(json, "The object has no name.");
            var obj = new SceneObject(world, name, active: false) { Layer = reader.Read<int>(json, "layer") };
            m_Made.Add(obj);
            foreach (JsonNode? item in Array(json, "components", reader))
            {
                MakeComponent(obj, item, reader);
            }

            foreach (JsonNode? item in Array(json, "children", reader))
            {
                SceneObject child = MakeObject(item, reader);
                child.Transform.SetParent(obj.Transform, keepWorldPlacement: false);
                child.SetActive(reader.Read(item!.AsObject(), "active", true));
            }

            return obj;
        }

        private void MakeComponent(SceneObject obj, JsonNode? item, StoredReader reader)
        {
            if (item is not JsonObject json || reader.Read<string>(json, "type") is not { } name)
            {
                throw reader.Error(item, "A component with a \"type\" is expected here.");
            }

            bool isEnabled = reader.Read(json, "enabled", true);
            try
            {
                Type type = TypeNames.Find(name, typeof(Component));

                // A companion that another component brought along is the one meant.
                Component component = obj.Components.FirstOrDefault(c => c.GetType() == type && !m_Components.ContainsKey(c)) ?? obj.Attach(type);
                component.Enabled = isEnabled;
                m_Components.Add(component, json);
            }
            catch (Exception e) when (e is FormatException or ArgumentException or InvalidOperationException)
            {
                throw reader.Error(json, e.Message, e);
            }
        }

        private EngineObject? Find(Component from, string path, Type type)
        {
            string[] parts = path.Split(':', 2);
            SceneObject? obj = FindObject(from.Owner, parts[0]);
            if (obj == null || type == typeof(SceneObject) || (type == typeof(EngineObject) && parts.Length == 1))
            {
                return obj;
            }

            return obj.GetComponent(parts.Length == 2 ? TypeNames.Find(parts[1], type) : type);
        }

        private SceneObject? FindObject(SceneObject from, string path)
        {
            if (path is ['#', .. var name])
            {
                SceneObject[] matches = [.. m_Roots.SelectMany(r => r.SelfAndDescendants()).Where(o => o.Name == name)];
                return matches.Length <= 1 ? matches.FirstOrDefault() : throw new FormatException($"{matches.Length} objects are named \"{name}\".");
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
