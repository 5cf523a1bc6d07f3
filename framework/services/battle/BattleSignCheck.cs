using nerith.zorv.utils;

namespace zorv.battlelogic;

public static class BattleSignCheck
{
    /// <summary>Note the order: here the data comes before its signature.</summary>
    public static bool IsCheckOk(string battleCryptKey, byte[] data, byte[]? dataSign) =>
        HashSignCheck.IsCheckOk(battleCryptKey, dataSign, data, 0, data.Length);
}
