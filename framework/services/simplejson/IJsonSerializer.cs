using System.Text;

namespace zorv.simplejson;

/// <summary>Appends the text of a value.</summary>
public interface IJsonSerializer
{
    void Serialize(object? obj, StringBuilder builder);
}
