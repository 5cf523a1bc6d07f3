namespace Engine.Skeletons;

/// <summary>What stands at one position of the draw order. Only what is drawn has a picture.</summary>
public readonly record struct ShownAttachment(Attachment? Attachment, AttachmentPicture? Picture)
{
    public ShownAttachment(Slot slot, Attachment? attachment)
        : this(attachment, (attachment as TexturedAttachment)?.PictureFor(slot))
    {
    }
}
