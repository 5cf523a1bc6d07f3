using System.Text;

namespace zorv.log;

/// <summary>A value that writes its own JSON text.</summary>
public interface ISerialize2Json
{
    void SerializeJson(StringBuilder builder);
}
