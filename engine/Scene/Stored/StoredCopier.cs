/*
 * Copies the stored fields of one object to another, so that the two share no arrays, collections
 * or storable records through them. Copy walks the fields and assigns plain ones directly;
 * CopyValue handles the rest by runtime type and calls Copy again for nested records.
 */
using System.Collections;

namespace Engine;

/// <summary>Copies marked fields: records and lists anew, references to engine objects as the map says.</summary>
internal sealed class StoredCopier(IReadOnlyDictionary<EngineObject, EngineObject> map)
{
    public void Copy(object from, object to)
    {
        foreach (StoredField field in StoredFields.Of(from.GetType()))
        {
            object? value = field.Info.GetValue(from);
            field.Info.SetValue(to, field.IsPlain ? value : CopyValue(value));
        }
    }

    private object? CopyValue(object? value)
    {
        switch (value)
        {
            case null or string:
                return value;
            case EngineObject obj:
                // An object that isn't in the map, such as one outside the cloned set, stays
                // referenced as it is.
                return map.GetValueOrDefault(obj, obj);
            // Has to come before IList, which arrays implement too: an array can't be made without
            // its length.
            case Array array:
                var copies = Array.CreateInstance(array.GetType().GetElementType()!, array.Length);
                for (int i = 0; i < array.Length; i++)
                {
                    copies.SetValue(CopyValue(array.GetValue(i)), i);
                }

                return copies;
            case IDictionary entries:
                var dictionary = (IDictionary)Activator.CreateInstance(value.GetType())!;
                foreach (DictionaryEntry entry in entries)
                {
                    dictionary.Add(CopyValue(entry.Key)!, CopyValue(entry.Value));
                }

                return dictionary;
            case IList items:
                var list = (IList)Activator.CreateInstance(value.GetType())!;
                foreach (object? item in items)
                {
                    list.Add(CopyValue(item));
                }

                return list;
            default:
                Type type = value.GetType();
                // Without the mark nothing is known of its fields, so the copy shares the value.
                if (!type.IsDefined(typeof(StorableAttribute), inherit: true))
                {
                    return value;
                }

                // A struct is boxed here, so Copy fills the very box that is returned.
                object record = Activator.CreateInstance(type, nonPublic: true)!;
                Copy(value, record);
                return record;
        }
    }
}
