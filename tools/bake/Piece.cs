using Engine.Skeletons;

namespace Baker;

/// <summary>An attachment in its slot: a stretch of the baked mesh that is shown or hidden as one.</summary>
internal readonly record struct Piece(Slot Slot, TexturedAttachment Attachment);
