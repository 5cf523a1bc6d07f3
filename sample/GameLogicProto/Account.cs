namespace GameLogicProto;

/// <summary>The player's account.</summary>
public sealed record Account(long Id, string Name);
