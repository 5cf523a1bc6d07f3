namespace Engine.Skeletons;

/// <summary>Something that a slot can show.</summary>
public abstract class Attachment(string name)
{
    public string Name { get; } = name;
}
