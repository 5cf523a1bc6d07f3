using System.Numerics;
using System.Reflection;
using Engine;

namespace VariableBinding;

/// <summary>
/// Hands the named values that a scene's author has set to code. A getter logs a missing name and gives its type's zero,
/// and throws for a variable of another kind.
/// </summary>
public class VariableBinder : Component
{
    private static readonly Dictionary<Type, List<FieldInfo>> s_FieldInfoCache = new(256);

    [Stored]
    private VariableArray m_Variables = new();

    public VariableArray variables => m_Variables;

    public static void ClearFieldInfoCache() => s_FieldInfoCache.Clear();

    public T? GetObject<T>(string name) where T : EngineObject => Find(name)?.GetObject<T>();

    /// <summary>The variable must hold the component itself, not its scene object.</summary>
    public T? GetComponent<T>(string name) where T : Component => GetObject<T>(name);

    public SceneObject? GetSceneObject(string name) => GetObject<SceneObject>(name);

    public bool GetBool(string name) => Find(name)?.GetBool() ?? default;

    public int GetInt(string name) => Find(name)?.GetInt() ?? default;

    public float GetFloat(string name) => Find(name)?.GetFloat() ?? default;

    public string? GetString(string name) => Find(name)?.GetString();

    public Color GetColor(string name) => Find(name)?.GetColor() ?? default;

    public Vector2 GetVector2(string name) => Find(name)?.GetVector2() ?? default;

    public Vector3 GetVector3(string name) => Find(name)?.GetVector3() ?? default;

    public Vector4 GetVector4(string name) => Find(name)?.GetVector4() ?? default;

    /// <summary>Fills the marked fields; one without a variable of its name stays as it is.</summary>
    public void BindDataTo(IBindableClass target)
    {
        ArgumentNullException.ThrowIfNull(target, paramName: null);
        Type type = target.GetType();
        if (!s_FieldInfoCache.TryGetValue(type, out List<FieldInfo>? fields))
        {
            s_FieldInfoCache[type] = fields = [.. FindBindableFields(type)];
        }

        foreach (FieldInfo field in fields)
        {
            if (m_Variables.Get(field.Name) is { } variable)
            {
                field.SetValue(target, variable.GetValue());
            }
        }
    }

    // The search ends at the first abstract type: of its fields, only those that are inherited are found.
    private static IEnumerable<FieldInfo> FindBindableFields(Type target)
    {
        for (Type? type = target; type is { IsAbstract: false }; type = type.BaseType)
        {
            foreach (FieldInfo field in type.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic))
            {
                if (field.IsDefined(typeof(BindableFieldAttribute)))
                {
                    yield return field;
                }
            }
        }
    }

    private Variable? Find(string name) => m_Variables.TryGet(name, out Variable? variable) ? variable : null;
}
