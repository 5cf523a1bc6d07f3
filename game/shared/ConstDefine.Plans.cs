namespace zorv.utils;

public static partial class ConstDefine
{
    /// <summary>The slots in which a player keeps hero line-ups.</summary>
    public enum HeroPlanIndexEnum
    {
        Free0 = 0,
        Free1 = 1,
        Free2 = 2,
        Free3 = 3,
        Free4 = 4,
        MixedDome = 5,
        BalanceDome = 6,
        GuildBattleDefend = 7,
        MistDepths = 8,
        YearBeast5 = 9,
        ZeroDomain0 = 10,
        ZeroDomain1 = 11,
        ZeroDomain2 = 12,
        ZeroDomain3 = 13,
        ZeroDomain4 = 14,
        MistDive0 = 15,
        MistDive1 = 16,
        MistDive2 = 17,
        ShenZhouRealm = 18,
    }

    public class HeroPlanDefine
    {
        public const int PlanNum = 5;
        public const int PlanHeroNum = 5;
        public const int ExpandPlanHeroNum = 10;
        public const int TotalPlanNum = 19;

        public const int Expand10HeroPlanIndex = 5;
        public const int Expand5HeroPlanIndex = 6;
        public const int ClubRaceHeroDefendPlanIndex = 7;
        public const int MistDepthsHeroPlanIndex = 8;
        public const int YearBeast5HeroPlanIndex = 9;
        public const int ZeroDomainHeroPlanIndex0 = 10;
        public const int ZeroDomainHeroPlanIndex1 = 11;
        public const int ZeroDomainHeroPlanIndex2 = 12;
        public const int ZeroDomainHeroPlanIndex3 = 13;
        public const int ZeroDomainHeroPlanIndex4 = 14;
        public const int MistDiveHeroPlanIndex0 = 15;
        public const int MistDiveHeroPlanIndex1 = 16;
        public const int MistDiveHeroPlanIndex2 = 17;
        public const int ShenZhouRealmHeroPlanIndex = 18;
    }

    public class RolePlanDefine
    {
        public const int PlanNum = 8;
        public const int PlanEquipPosNum = 7;
    }
}
