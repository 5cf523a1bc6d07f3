using System.Globalization;
using System.Reflection;

namespace zorv.utils;

public static class Utils
{
    private const BindingFlags Members = BindingFlags.Public | BindingFlags.Instance;

    /// <summary>Copies all public properties and fields whose name and exact type both objects have.</summary>
    public static void CopyProperties(object source, object destination)
    {
        VerifyPresent(source, destination);
        Dictionary<string, ValueSetter> setters = GetSetters(destination.GetType());

        foreach (PropertyInfo property in GetProperties(source.GetType()))
        {
            if (setters.TryGetValue(property.Name, out ValueSetter? setter) && setter.ValueType == property.PropertyType)
            {
                setter.Set(destination, property.GetValue(source));
            }
        }

        foreach (FieldInfo field in GetFields(source.GetType()))
        {
            if (setters.TryGetValue(field.Name, out ValueSetter? setter) && setter.ValueType == field.FieldType)
            {
                setter.Set(destination, field.GetValue(source));
            }
        }
    }

    /// <summary>Copies one public property, when both objects have it with the same type.</summary>
    public static void CopyProperties(object source, object destination, string Name)
    {
        VerifyPresent(source, destination);
        PropertyInfo? from = GetProperties(source.GetType()).FirstOrDefault(property => property.Name == Name);
        PropertyInfo? to = GetProperties(destination.GetType()).FirstOrDefault(property => property.Name == Name);
        if (from is not null && from.PropertyType == to?.PropertyType)
        {
            to.SetValue(destination, from.GetValue(source));
        }
    }

    /// <summary>
    /// Appends the seconds left in the game week as six digits: of equal scores, the earlier one is the larger.
    /// </summary>
    public static long AppendDateTimeToScore(long score)
    {
        DateTime now = TimeUtil.Now;
        DateTime weekEnd = now.Date.AddDays((8 - (int)now.DayOfWeek) % 7).AddHours(5);
        if (now > weekEnd)
        {
            weekEnd = weekEnd.AddDays(7);
        }

        long seconds = (weekEnd - now).Ticks / TimeSpan.TicksPerSecond;
        return long.Parse(
            string.Create(CultureInfo.InvariantCulture, $"{score}{seconds:D6}"), CultureInfo.InvariantCulture);
    }

    private static void VerifyPresent(object? source, object? destination)
    {
        if (source is null || destination is null)
        {
            throw new ArgumentNullException(null, "Source and destination cannot be null");
        }
    }

    private static Dictionary<string, ValueSetter> GetSetters(Type type)
    {
        var setters = new Dictionary<string, ValueSetter>();

        foreach (PropertyInfo property in GetProperties(type))
        {
            setters.TryAdd(property.Name, new ValueSetter(property.PropertyType, property.SetValue));
        }

        foreach (FieldInfo field in GetFields(type))
        {
            setters.TryAdd(field.Name, new ValueSetter(field.FieldType, field.SetValue));
        }

        return setters;
    }

    // Indexers have no value of their own to copy. A hidden member of a base class comes after the one that hides it.
    private static IEnumerable<PropertyInfo> GetProperties(Type type) =>
        type.GetProperties(Members).Where(property => property.GetIndexParameters().Length == 0)
            .DistinctBy(property => property.Name);

    private static IEnumerable<FieldInfo> GetFields(Type type) =>
        type.GetFields(Members).DistinctBy(field => field.Name);

    private sealed record ValueSetter(Type ValueType, Action<object, object?> Set);
}
