namespace battlelogic.clientframework;

/// <summary>
/// The head of a battle frame: four bytes of length, head included, whose top bit tells that the body is compressed,
/// then two bytes of schema id.
/// </summary>
internal static class BattleFrame
{
    public const int HEAD_LEN = 6;
    public const int COMPRESS_BIT = 31;
}
