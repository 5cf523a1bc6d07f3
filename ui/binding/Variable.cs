/*
 * Holds one value of a kind that is known only at run time. The kind selects the field that
 * counts: references live in objectValue, everything else as text in dataValue, which
 * DataConverter writes and reads. SetValue and GetValue switch on the kind and pass the value as
 * an object, while the typed getters first check that the kind is the one asked for. A new kind
 * needs an arm in ValueType, SetValue and GetValue, or they throw for it.
 */
using System.Numerics;
using Engine;

namespace VariableBinding;

/// <summary>A named value that a scene's author has set.</summary>
[Storable]
public class Variable
{
    [Stored]
    protected string name = "";

    /// <summary>The value of the kinds that refer to something.</summary>
    [Stored]
    protected EngineObject? objectValue;

    /// <summary>The value of all other kinds, as <see cref="DataConverter"/> writes it.</summary>
    [Stored]
    protected string? dataValue;

    /// <summary>
    /// Says how to read the other two fields. SetValue obeys it and doesn't change it.
    /// </summary>
    [Stored]
    protected VariableType variableType;

    /// <summary>
    /// VariableArray finds a variable by comparing this, and BindDataTo looks for the name of the
    /// field to fill, so a rename on one side alone breaks the link.
    /// </summary>
    public virtual string Name { get => name; set => name = value; }

    public virtual VariableType VariableType => variableType;

    /// <summary>For a reference, the type of what it refers to now.</summary>
    public virtual Type ValueType => variableType switch
    {
        VariableType.Object => objectValue.IsAlive() ? objectValue.GetType() : typeof(EngineObject),
        VariableType.SceneObject => objectValue.IsAlive() ? objectValue.GetType() : typeof(SceneObject),
        VariableType.Component => objectValue.IsAlive() ? objectValue.GetType() : typeof(Component),
        VariableType.Boolean => typeof(bool),
        VariableType.Integer => typeof(int),
        VariableType.Float => typeof(float),
        VariableType.String => typeof(string),
        VariableType.Color => typeof(Color),
        VariableType.Vector2 => typeof(Vector2),
        VariableType.Vector3 => typeof(Vector3),
        VariableType.Vector4 => typeof(Vector4),
        _ => throw UnknownKind(),
    };

    /// <summary>Takes only a value of exactly the variable's kind.</summary>
    public virtual void SetValue(object? value)
    {
        // Unboxing doesn't convert: an int given to a Float variable throws InvalidCastException.
        // Null throws for the value types, but is accepted for references and strings.
        switch (variableType)
        {
            case VariableType.Object:
                objectValue = (EngineObject?)value;
                break;
            case VariableType.SceneObject:
                // The cast is the check. The field is typed as EngineObject and would take any
                // other object without complaint.
                objectValue = (SceneObject?)value;
                break;
            case VariableType.Component:
                objectValue = (Component?)value;
                break;
            case VariableType.Boolean:
                dataValue = DataConverter.GetString((bool)value!);
                break;
            case VariableType.Integer:
                dataValue = DataConverter.GetString((int)value!);
                break;
            case VariableType.Float:
                dataValue = DataConverter.GetString((float)value!);
                break;
            case VariableType.String:
                dataValue = DataConverter.GetString((string?)value);
                break;
            case VariableType.Color:
                dataValue = DataConverter.GetString((Color)value!);
                break;
            case VariableType.Vector2:
                dataValue = DataConverter.GetString((Vector2)value!);
                break;
            case VariableType.Vector3:
                dataValue = DataConverter.GetString((Vector3)value!);
                break;
            case VariableType.Vector4:
                dataValue = DataConverter.GetString((Vector4)value!);
                break;
            default:
                throw UnknownKind();
        }
    }

    /// <summary>
    /// For callers that don't know the kind when they are compiled, such as BindDataTo, which sets
    /// fields by reflection. A reference is returned as it is stored, without the IsAlive test that
    /// ValueType makes.
    /// </summary>
    public virtual object? GetValue() => variableType switch
    {
        VariableType.Object or VariableType.SceneObject or VariableType.Component => objectValue,
        VariableType.Boolean => DataConverter.ToBoolean(dataValue),
        VariableType.Integer => DataConverter.ToInt32(dataValue),
        VariableType.Float => DataConverter.ToSingle(dataValue),
        VariableType.String => DataConverter.ToString(dataValue),
        VariableType.Color => DataConverter.ToColor(dataValue),
        VariableType.Vector2 => DataConverter.ToVector2(dataValue),
        VariableType.Vector3 => DataConverter.ToVector3(dataValue),
        VariableType.Vector4 => DataConverter.ToVector4(dataValue),
        _ => throw UnknownKind(),
    };

    /// <summary>Whatever the kind.</summary>
    public EngineObject? GetObject() => objectValue;

    /// <summary>
    /// The cast alone decides here, not the kind: null passes, and a reference that isn't a T
    /// throws InvalidCastException.
    /// </summary>
    public T? GetObject<T>() where T : EngineObject => (T?)objectValue;

    public bool GetBool() => DataConverter.ToBoolean(DataOf(VariableType.Boolean));

    public int GetInt() => DataConverter.ToInt32(DataOf(VariableType.Integer));

    public float GetFloat() => DataConverter.ToSingle(DataOf(VariableType.Float));

    public string GetString() => DataConverter.ToString(DataOf(VariableType.String));

    public Color GetColor() => DataConverter.ToColor(DataOf(VariableType.Color));

    public Vector2 GetVector2() => DataConverter.ToVector2(DataOf(VariableType.Vector2));

    public Vector3 GetVector3() => DataConverter.ToVector3(DataOf(VariableType.Vector3));

    public Vector4 GetVector4() => DataConverter.ToVector4(DataOf(VariableType.Vector4));

    /// <summary>
    /// The typed getters take their text from here, so that the kind is checked before anything is
    /// decoded. The bytes themselves don't show their kind: those of the integer 1 would read as a
    /// float of about 1.4E-45, without any error.
    /// </summary>
    private string? DataOf(VariableType kind)
    {
        CheckValueType(kind);
        return dataValue;
    }

    /// <summary>
    /// Kinds must be equal; there is no widening, so GetFloat on an Integer variable throws.
    /// </summary>
    private void CheckValueType(VariableType kVarType)
    {
        if (kVarType != variableType)
        {
            throw new MethodAccessException($"变量值类型不匹配, kVarType={kVarType}, this.variableType={variableType}");
        }
    }

    /// <summary>
    /// Returns the exception instead of throwing it, so that the switch expressions can use it in a
    /// throw arm. It is reached when the stored number matches no member of VariableType, such as
    /// 11.
    /// </summary>
    private NotSupportedException UnknownKind() => new($"The variable \"{name}\" is of the unknown kind {variableType}.");
}
