namespace Tavu;

/// <summary>One setting of a call; the makers are on <see cref="CallOptions"/>.</summary>
public delegate void CallOption(CallOptions options);
