namespace zorv.utils;

/// <summary>The constants, enumerations and small rules that client and game logic share.</summary>
public static partial class ConstDefine
{
    public static readonly int ChanceMaxRandom = 100000;
    public static readonly int ProcessMaxInt = 1000000;
    public static readonly int ProcessOprMaxNum = 10000;

    public enum GiftPushPriceLevel
    {
        Low = 0,
        Medium = 1,
        High = 2,
    }

    public class BroadcastDefine
    {
        public const long CatchBroadcastTimeInterval = 172800;
        public const int CatchSliceNum = 24;
    }

    public class ShopDefine
    {
        public const int RefreshDailyNum = 1;
        public const int RefreshDailyADNum = 1;
        public const int RefreshDailyNumRecoveryDuration = 28800;
    }

    public class OnhookMgrDefine
    {
        public const int SuggestExchangeID = 2300;
        public const int GetMaxTime = 720;

        public static readonly RewardSetting[] RewardSettings =
        [
            new() { ItemID = 9200, PileCount = 1, EveryTime = 1 },
            new() { ItemID = 6000, PileCount = 1, EveryTime = 2 },
        ];

        public struct RewardSetting
        {
            public long ItemID;
            public int PileCount;
            public int EveryTime;
        }
    }

    public class RankBoxDefine
    {
        public const int SlotNum = 4;
    }

    public class BossDefine
    {
        public static readonly int BossChartLen = 200;

        public static readonly long[] HeroCardID =
        [
            0,
            StringUtil.IDStr2Int("AA40"),
            StringUtil.IDStr2Int("AA41"),
            StringUtil.IDStr2Int("AA42"),
            StringUtil.IDStr2Int("AA43"),
        ];
    }

    public class EchoDefine
    {
        public const int SlotLimit = 5;
    }
}
