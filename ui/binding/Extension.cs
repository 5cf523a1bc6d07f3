/*
 * Lets code read a named variable straight from a scene object. Each call looks up the binder
 * component again and passes the name on to the binder's getter of the same kind, so once a binder
 * is found, its rules for missing names and other kinds apply.
 */
using System.Numerics;
using Engine;

namespace VariableBinding;

/// <summary>The getters of an object's <see cref="VariableBinder"/>. Without one they give their type's zero, and log nothing.</summary>
public static class Extension
{
    public static VariableBinder? GetVariableBinder(this SceneObject obj) => obj.GetComponent<VariableBinder>();

    public static T? GetObjectFromBinder<T>(this SceneObject obj, string name) where T : EngineObject =>
        obj.GetVariableBinder()?.GetObject<T>(name);

    public static T? GetComponentFromBinder<T>(this SceneObject obj, string name) where T : Component =>
        obj.GetVariableBinder()?.GetComponent<T>(name);

    public static SceneObject? GetSceneObjectFromBinder(this SceneObject obj, string name) => obj.GetObjectFromBinder<SceneObject>(name);

    /// <summary>
    /// The ?. makes the result nullable and ?? turns null into false, so a caller can't tell a
    /// missing binder from a stored false.
    /// </summary>
    public static bool GetBoolFromBinder(this SceneObject obj, string name) => obj.GetVariableBinder()?.GetBool(name) ?? default;

    public static int GetIntFromBinder(this SceneObject obj, string name) => obj.GetVariableBinder()?.GetInt(name) ?? default;

    public static float GetFloatFromBinder(this SceneObject obj, string name) => obj.GetVariableBinder()?.GetFloat(name) ?? default;

    /// <summary>
    /// Null means that there is no binder or no such variable; a variable without data gives "".
    /// </summary>
    public static string? GetStringFromBinder(this SceneObject obj, string name) => obj.GetVariableBinder()?.GetString(name);

    /// <summary>
    /// Without a binder all components are zero, whereas a variable whose data can't be read gives
    /// white.
    /// </summary>
    public static Color GetColorFromBinder(this SceneObject obj, string name) => obj.GetVariableBinder()?.GetColor(name) ?? default;

    public static Vector2 GetVector2FromBinder(this SceneObject obj, string name) => obj.GetVariableBinder()?.GetVector2(name) ?? default;

    public static Vector3 GetVector3FromBinder(this SceneObject obj, string name) => obj.GetVariableBinder()?.GetVector3(name) ?? default;

    public static Vector4 GetVector4FromBinder(this SceneObject obj, string name) => obj.GetVariableBinder()?.GetVector4(name) ?? default;
}
