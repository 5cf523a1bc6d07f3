namespace zorv.battlelogic;

/// <summary>An entry of a battle's log.</summary>
public class LogMessage
{
    public string? Key { get; set; }

    public string? Value { get; set; }

    public int AscNum { get; set; }

    public List<LogMeta> Metas { get; } = [];
}
