/*
 * Builds the EnumParse of a type by reflection and keeps it in a static dictionary. One lock
 * covers lookup and building, so all callers get the same instance and a change to it reaches each
 * of them.
 */
using System.Reflection;

namespace zorv.utils;

public static class EnumUtils
{
    private static readonly Dictionary<Type, EnumParse> EnumParses = [];

    /// <summary>The table of an enumeration of 32-bit integers without repeated numbers; made once.</summary>
    public static EnumParse GetEnumParser(Type etype)
    {
        lock (EnumParses)
        {
            if (!EnumParses.TryGetValue(etype, out EnumParse? parser))
            {
                EnumParses.Add(etype, parser = Make(etype));
            }

            return parser;
        }
    }

    private static EnumParse Make(Type etype)
    {
        var parser = new EnumParse(etype);
        foreach (FieldInfo member in etype.GetFields(BindingFlags.Public | BindingFlags.Static))
        {
            object value = member.GetValue(null)!;
            parser.StrValues.Add(member.Name, value);
            // The unboxing cast throws for another underlying type, and Add for a second name such
            // as B = A. The table is then not stored.
            parser.IntValues.Add((int)value, value);
        }

        parser.Names = [.. parser.StrValues.Keys];
        parser.Numbers = [.. parser.IntValues.Keys];
        return parser;
    }
}
