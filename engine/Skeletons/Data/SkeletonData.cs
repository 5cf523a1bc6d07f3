using Engine.Assets;
using Engine.Graphics;

namespace Engine.Skeletons;

/// <summary>What all skeletons of one kind share: the content of a ".skeleton.json" file. Lengths are in units of the world.</summary>
public sealed class SkeletonData : EngineObject
{
    internal SkeletonData(AtlasPage[] pages, BoneSetup[] bones, SlotSetup[] slots, SkeletonClip[] clips)
    {
        Pages = pages;
        Bones = bones;
        Slots = slots;
        Clips = clips;
    }

    /// <summary>There is at least one.</summary>
    public IReadOnlyList<AtlasPage> Pages { get; }

    /// <summary>Parents stand before their children.</summary>
    public IReadOnlyList<BoneSetup> Bones { get; }

    /// <summary>From the back to the front.</summary>
    public IReadOnlyList<SlotSetup> Slots { get; }

    /// <summary>The animations, in the file's order.</summary>
    public IReadOnlyList<SkeletonClip> Clips { get; }

    /// <summary>Reads a skeleton without loading its materials, which is enough to pose it.</summary>
    /// <param name="text">In the format that the README of this folder tells.</param>
    /// <param name="name">For messages.</param>
    /// <exception cref="FormatException">The text is wrong; the message names the place.</exception>
    public static SkeletonData Parse(string text, string name) => SkeletonReader.Read(FilePlace.Root(text, name), name);

    public SkeletonClip? FindClip(string name) => Clips.FirstOrDefault(clip => clip.Name == name);

    [AssetReader(".skeleton.json")]
    private static async Task<SkeletonData> Read(AssetFile file)
    {
        SkeletonData data = Parse(file.Text, file.Key);
        foreach ((int index, AtlasPage page) in data.Pages.Index())
        {
            try
            {
                page.Material = await file.Load<Material>(page.MaterialName);
            }
            catch (FileNotFoundException e)
            {
                throw new FormatException($"{file.Key}, $.pages[{index}].material: {e.Message}", e);
            }
        }

        return data;
    }
}
