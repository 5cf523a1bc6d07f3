namespace zorv.utils;

public static partial class ConstDefine
{
    public class AIMapDefine
    {
        public static readonly long NewPlayerAIMap1 = StringUtil.IDStr2Int("M098");
        public static readonly long NewPlayerAIMap2 = StringUtil.IDStr2Int("M099");
    }

    public class AIRobotDefine
    {
        public enum AIRobotType
        {
            AI_NONE = 0,
            AI_INFO_BUILD = 2,
            AI_RECORD_BUILD = 3,
            AI_TABLE_CREATE_BUILD = 4,
            AI_CLUBRACE_CREATE = 5,
            AI_KOF_CREATE = 6,
            AI_NEW_PLAYER_CREATE = 7,
            AI_PVE_2V1 = 8,
            AI_PVP_2V2 = 9,
            AI_PVP_4PLAYER = 10,
        }
    }
}
