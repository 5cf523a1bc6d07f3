namespace Engine.Rendering;

/// <summary>A texture of a render graph. It is valid only within the recording that made it.</summary>
public readonly record struct TextureHandle
{
    internal TextureHandle(int index, int recording, bool isScreen)
    {
        Index = index;
        Recording = recording;
        IsScreen = isScreen;
    }

    /// <summary>Whether it was made by any recording at all.</summary>
    public bool IsValid => Recording > 0;

    public bool IsScreen { get; }

    internal int Index { get; }

    internal int Recording { get; }
}
