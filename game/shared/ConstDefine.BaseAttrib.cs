using System.Diagnostics.CodeAnalysis;
using System.Globalization;

namespace zorv.utils;

public static partial class ConstDefine
{
    /// <summary>Reads the extension map of a user's attribute record. Other users' clients wrote its texts.</summary>
    public class BaseAttribDefine
    {
        private const int UsualEquipCount = 6;

        /// <summary>The keys of the extension map, stored there by name.</summary>
        public enum ExtKey
        {
            ReportTime = 0,
            MaxCup = 1,
            Cup = 2,
            WeChatHeadURL = 3,
            HeadBorder = 4,
            Power = 5,
            Sex = 6,
            RoleComponents = 7,
            BossDamage = 8,
            RoleExp = 9,
            ClubRaceDefendHeroPlan = 10,
            ChatBorder = 11,
            Homeland = 12,
            RuneVisible = 13,
            CooperationPassMaps = 14,
            HomelandProsperity = 15,
            CooperationRolePlanIndex = 16,
            ClubRaceDefendRolePlanIndex = 17,
            BrawlRolePlanIndex = 18,
            UseRolePlanIndex = 19,
            KillNum = 20,
            DomeStar = 21,
            DomeTime = 22,
            WarOrderActive = 23,
            Title = 24,
            RoleCom0 = 25,
            RoleCom1 = 26,
            RoleCom2 = 27,
            RoleCom3 = 28,
            RoleCom4 = 29,
            RoleCom5 = 30,
            RoleCom6 = 31,
            RoleCom7 = 32,
            BattleState = 33,
            DisableWatch = 34,
        }

        public static string? GetExtKeyName(ExtKey key) => Enum.GetName(key);

        public static bool TryParseAttribExt(
            IDictionary<string, string>? ext, ExtKey key, [MaybeNullWhen(false)] out string value)
        {
            value = null;
            return ext != null && GetExtKeyName(key) is { } name && ext.TryGetValue(name, out value);
        }

        /// <summary>False also for a text that is no <typeparamref name="T"/>. Enumerations are read by name or number.</summary>
        public static bool TryParseAttribExtValue<T>(
            IDictionary<string, string>? ext, ExtKey key, [MaybeNullWhen(false)] out T value)
        {
            value = default;
            if (!TryParseAttribExt(ext, key, out string? text) || text == null)
            {
                return false;
            }

            try
            {
                Type type = Nullable.GetUnderlyingType(typeof(T)) ?? typeof(T);
                value = (T)(type.IsEnum ? Enum.Parse(type, text) : Convert.ChangeType(text, type, CultureInfo.InvariantCulture));
                return true;
            }
            catch (Exception e) when (e is FormatException or OverflowException or ArgumentException)
            {
                return false;
            }
        }

        public static bool TryParseRoleSexAndEquipsFromAttribExt(
            IDictionary<string, string> ext, out int outSex, [NotNullWhen(true)] out string? outEquips)
        {
            if (ext == null)
            {
                throw new ArgumentNullException("ext is null");
            }

            const int unknownSex = -1;
            if (!TryParseAttribExtValue(ext, ExtKey.Sex, out outSex))
            {
                outSex = unknownSex;
            }

            TryParseAttribExt(ext, ExtKey.RoleComponents, out outEquips);
            return outSex != unknownSex && outEquips != null;
        }

        /// <summary>Equipment ids are separated by "|"; parts that are no number are skipped.</summary>
        public static bool TryParseRoleSexAndEquipsFromAttribExt(
            IDictionary<string, string> ext, out int outSex, [NotNullWhen(true)] out List<long>? outEquips)
        {
            outEquips = null;
            if (!TryParseRoleSexAndEquipsFromAttribExt(ext, out outSex, out string? equips))
            {
                return false;
            }

            outEquips = new List<long>(UsualEquipCount);
            foreach (string part in equips.Split('|'))
            {
                if (long.TryParse(part, CultureInfo.InvariantCulture, out long id))
                {
                    outEquips.Add(id);
                }
            }

            return true;
        }
    }
}
