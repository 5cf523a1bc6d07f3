/*
 * Holds one key and value of a LogMessage, either possibly null.
 */
namespace zorv.battlelogic;

public class LogMeta
{
    public string? Key { get; set; }

    public string? Value { get; set; }
}
