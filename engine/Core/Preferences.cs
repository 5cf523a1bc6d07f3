/*
 * Keeps settings as a dictionary of texts, cached in memory and stored as JSON. Getters go through
 * Read, which loads the file on first use and then answers from the cache, so another process's
 * change shows only after a Change or Reload here. Setters go through Change, which rereads the
 * file, applies one edit and writes it whole. s_Lock guards the cache between threads; the named
 * mutex, taken inside it, makes writers of different processes take turns.
 */
using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Engine;

/// <summary>
/// Small settings that outlive the app: texts and numbers by key, in one file of the data folder. Each change is kept
/// at once, beside those that another running copy of the app makes.
/// </summary>
public static class Preferences
{
    private static readonly Lock s_Lock = new();
    private static Dictionary<string, string>? s_Values;

    private static string FilePath => Path.Combine(AppFacts.DataFolder, "preferences.json");

    public static string GetText(string key, string fallback = "") => Read(values => values.GetValueOrDefault(key, fallback));

    /// <summary>
    /// A missing key yields an empty text, which doesn't parse, so absent and malformed numbers
    /// both give the fallback.
    /// </summary>
    public static int GetInt(string key, int fallback = 0) =>
        int.TryParse(GetText(key), NumberStyles.Integer, CultureInfo.InvariantCulture, out int value) ? value : fallback;

    public static float GetFloat(string key, float fallback = 0) =>
        float.TryParse(GetText(key), NumberStyles.Float, CultureInfo.InvariantCulture, out float value) ? value : fallback;

    public static bool HasKey(string key) => Read(values => values.ContainsKey(key));

    public static void SetText(string key, string value) => Change(values => values[key] = value);

    public static void SetInt(string key, int value) => SetText(key, value.ToString(CultureInfo.InvariantCulture));

    public static void SetFloat(string key, float value) => SetText(key, value.ToString(CultureInfo.InvariantCulture));

    public static void Delete(string key) => Change(values => values.Remove(key));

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
            return read(s_Values ??= ReadFile());
        }
    }

    private static void Change(Action<Dictionary<string, string>> change)
    {
        lock (s_Lock)
        {
            using Mutex turn = WaitForTurn();
            try
            {
                // Reread under the mutex: editing the cached copy would write old values back over
                // keys that another process has set since.
                s_Values = ReadFile();
                change(s_Values);
                WholeFile.Write(FilePath, JsonSerializer.SerializeToUtf8Bytes(s_Values));
            }
            finally
            {
                turn.ReleaseMutex();
            }
        }
    }

    /// <summary>Takes the lock that keeps other processes from changing the settings.</summary>
    internal static Mutex WaitForTurn()
    {
        // Hashing the path gives a name of fixed length without separators, and copies that use
        // the same path get the same mutex.
        string name = "GameClient.preferences." + Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(FilePath)));
        var turn = new Mutex(name, new NamedWaitHandleOptions { CurrentSessionOnly = false });
        try
        {
            turn.WaitOne();
        }
        catch (AbandonedMutexException)
        {
            // The mutex's last owner died during a change; the file is still as it was before.
        }

        // Owned on both paths, since an abandoned mutex still passes to the waiter. The caller
        // must release it on this same thread before disposing it.
        return turn;
    }

    private static Dictionary<string, string> ReadFile()
    {
        string file = FilePath;
        if (!File.Exists(file))
        {
            return [];
        }

        try
        {
            // A file that holds just null, or a null among its values, counts as damaged too, so
            // callers get a dictionary without nulls.
            return JsonSerializer.Deserialize<Dictionary<string, string>>(File.ReadAllBytes(file)) is { } values
                && !values.ContainsValue(null!)
                ? values
                : throw new JsonException("A value is missing.");
        }
        catch (JsonException e)
        {
            File.Move(file, file + ".damaged", overwrite: true);
            EngineConsole.Error($"The settings in {file} can't be read and start anew; they are kept as {file}.damaged. {e.Message}");
            return [];
        }
    }
}
