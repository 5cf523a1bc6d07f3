using System.Globalization;
using System.Text.Json;

namespace Engine;

/// <summary>Small settings that outlive the app: texts and numbers by key, in one file of the data folder.</summary>
public static class Preferences
{
    private static readonly Lock s_Lock = new();
    private static Dictionary<string, string>? s_Values;

    private static string FilePath => Path.Combine(AppFacts.DataFolder, "preferences.json");

    public static string GetText(string key, string fallback = "") => Read(values => values.GetValueOrDefault(key, fallback));

    public static int GetInt(string key, int fallback = 0) =>
        int.TryParse(GetText(key), NumberStyles.Integer, CultureInfo.InvariantCulture, out int value) ? value : fallback;

    public static float GetFloat(string key, float fallback = 0) =>
        float.TryParse(GetText(key), NumberStyles.Float, CultureInfo.InvariantCulture, out float value) ? value : fallback;

    public static bool HasKey(string key) => Read(values => values.ContainsKey(key));

    public static void SetText(string key, string value) => Change(values => values[key] = value);

    public static void SetInt(string key, int value) => SetText(key, value.ToString(CultureInfo.InvariantCulture));

    public static void SetFloat(string key, float value) => SetText(key, value.ToString(CultureInfo.InvariantCulture));

    public static void Delete(string key) => Change(values => values.Remove(key));

    public static void DeleteAll() => Change(values => values.Clear());

    internal static void Reload()
    {
        lock (s_Lock)
        {
            s_Values = null;
        }
    }

    private static T Read<T>(Func<Dictionary<string, string>, T> read)
    {
        lock (s_Lock)
        {
            return read(Values());
        }
    }

    private static void Change(Action<Dictionary<string, string>> change)
    {
        lock (s_Lock)
        {
            change(Values());

            // A crash while writing must not cost the settings that were there.
            string partial = FilePath + ".part";
            File.WriteAllText(partial, JsonSerializer.Serialize(s_Values));
            File.Move(partial, FilePath, overwrite: true);
        }
    }

    private static Dictionary<string, string> Values()
    {
        if (s_Values != null)
        {
            return s_Values;
        }

        try
        {
            s_Values = File.Exists(FilePath) ? JsonSerializer.Deserialize<Dictionary<string, string>>(File.ReadAllText(FilePath)) : null;
        }
        catch (JsonException e)
        {
            File.Copy(FilePath, FilePath + ".damaged", overwrite: true);
            EngineConsole.Error($"The settings in {FilePath} can't be read and start anew; a copy is kept beside them. {e.Message}");
        }

        return s_Values ??= [];
    }
}
