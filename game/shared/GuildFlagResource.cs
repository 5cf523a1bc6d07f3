namespace zorv.utils;

/// <summary>The pictures that a guild's emblem is made of.</summary>
public class GuildFlagResource
{
    public static string[] s_FlagsGroup =
    [
        "GuildFlag1", "GuildFlag2", "GuildFlag3", "GuildFlag4", "GuildFlag5", "GuildFlag6", "GuildFlag7", "GuildFlag8",
    ];

    public static string[] s_IconsGroup =
    [
        "GuildIcon1", "GuildIcon2", "GuildIcon3", "GuildIcon4", "GuildIcon5", "GuildIcon6", "GuildIcon7", "GuildIcon8",
    ];

    /// <summary>A random emblem as "icon|flag".</summary>
    public static string GetRandGuildFlagIcon() => $"{Pick(s_IconsGroup)}|{Pick(s_FlagsGroup)}";

    private static string Pick(string[] group) => group[Random.Shared.Next(group.Length)];
}
