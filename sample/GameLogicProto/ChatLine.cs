namespace GameLogicProto;

/// <summary>Something that somebody said.</summary>
public sealed record ChatLine(string Speaker, string Text, bool IsOwn);
