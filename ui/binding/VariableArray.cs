using System.Diagnostics.CodeAnalysis;
using Engine;

namespace VariableBinding;

/// <summary>Named values in the order in which a scene's author has set them. Of two with one name, the first counts.</summary>
[Storable]
public class VariableArray
{
    [Stored]
    private List<Variable>? variables;

    /// <summary>Follows the list that it shows.</summary>
    public IReadOnlyList<Variable> Variables => variables?.AsReadOnly() ?? (IReadOnlyList<Variable>)[];

    public Variable this[int index] => Variables[index];

    public static implicit operator VariableArray(List<Variable>? list) => new() { variables = list };

    public static implicit operator List<Variable>?(VariableArray array) => array.variables;

    public Variable? Get(string name) => variables?.Find(v => v.Name == name);

    /// <summary>Logs an error when there is none of that name.</summary>
    public bool TryGet(string name, [NotNullWhen(true)] out Variable? variable)
    {
        variable = Get(name);
        if (variable == null)
        {
            EngineConsole.Error("获取绑定变量失败，name=" + name);
        }

        return variable != null;
    }
}
