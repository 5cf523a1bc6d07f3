/*
 * Generates a message's class by adding, for its fields in turn, a summary, the JSON attributes
 * and a property to the CodeText.
 */
using Tavu.Generator.Schema;

namespace Tavu.Generator.Code;

/// <summary>The message class: plain data with its JSON names.</summary>
internal static class MessageCode
{
    public static void Write(CodeText code, MessageType message)
    {
        code.Add("");
        code.AddSummary(message.Comment);
        code.Open($"public class {message.Name} : IMessage");
        foreach (Field field in message.Fields)
        {
            // Only the field's type and JsonNumber count here, not its presence, so a repeated
            // Int64 field gets the converter too.
            bool isJsonString = field.Type == ScalarType.Int64 && !field.JsonNumber;
            code.AddSummary(field.Description);
            code.Add($"[JsonProperty(\"{field.JsonName}\")]");
            if (isJsonString)
            {
                code.Add("[JsonConverter(typeof(LongJsonConvert))]");
            }

            code.Add($"public {field.PropertyType} {field.Property} {{ get; set; }}");
        }

        code.Close();
    }
}
