namespace Engine.Skeletons;

/// <summary>Marks where clipping would begin. Render instructions report it; nothing is clipped.</summary>
public sealed class ClippingAttachment(string name) : Attachment(name);
