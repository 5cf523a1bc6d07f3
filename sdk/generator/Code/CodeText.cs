using System.Text;
using System.Xml.Linq;

namespace Tavu.Generator.Code;

/// <summary>C# text that keeps its own indentation.</summary>
internal sealed class CodeText
{
    private readonly StringBuilder text = new();
    private int depth;

    /// <summary>Makes plain text fit for an XML comment.</summary>
    public static string Escape(string comment) => new XText(comment).ToString();

    /// <summary>Adds lines, each at the current depth. Empty text adds an empty line.</summary>
    public void Add(string lines)
    {
        foreach (string line in lines.Split('\n'))
        {
            text.Append(' ', line.Length == 0 ? 0 : 4 * depth).Append(line).Append('\n');
        }
    }

    /// <summary>Adds lines one step deeper than the current depth.</summary>
    public void AddInner(string lines)
    {
        depth++;
        Add(lines);
        depth--;
    }

    /// <summary>Adds plain text as a summary, unless it is empty.</summary>
    public void AddSummary(string comment)
    {
        if (comment.Length > 0)
        {
            Add($"/// <summary>{Escape(comment)}</summary>");
        }
    }

    public void Open(string head)
    {
        Add(head);
        Add("{");
        depth++;
    }

    public void Close()
    {
        depth--;
        Add("}");
    }

    public override string ToString() => text.ToString();
}
