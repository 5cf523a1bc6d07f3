namespace GameLogicProto;

/// <summary>Who plays.</summary>
public sealed record Account(long Id, string Name);
