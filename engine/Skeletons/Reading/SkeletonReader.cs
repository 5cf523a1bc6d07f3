/*
 * Reads a whole skeleton in a fixed order: pages, bones, slots, animations. Each step fills a
 * dictionary by name, in which the later steps and the attachment and clip readers look up what
 * they refer to, so the order can't be changed. A bone's or slot's index is its place in the file,
 * and poses find bones and slots by that index. Input that fails a check ends the reading with an
 * error for its place in the file.
 */
using System.Numerics;

namespace Engine.Skeletons;

/// <summary>Reads a skeleton's file from the pages to the animations: each part may name those before it.</summary>
internal sealed class SkeletonReader
{
    private SkeletonReader(float pixelsPerUnit) => PixelsPerUnit = pixelsPerUnit;

    /// <summary>
    /// Divides positions and lengths given in pixels. Read makes sure that it is above 0 before
    /// anything uses it.
    /// </summary>
    public float PixelsPerUnit { get; }

    /// <summary>
    /// Shared by all pages, so an attachment names a region without its page.
    /// </summary>
    public Dictionary<string, AtlasRegion> Regions { get; } = [];

    /// <summary>
    /// Parents come before their children, which lets SkeletonPose.Pose work out all world matrices
    /// in one pass.
    /// </summary>
    public OrderedDictionary<string, BoneSetup> Bones { get; } = [];

    /// <summary>
    /// This order is also the draw order of the setup pose, from back to front.
    /// </summary>
    public OrderedDictionary<string, SlotSetup> Slots { get; } = [];

    public static SkeletonData Read(FilePlace file, string name)
    {
        file.AllowOnly("pixelsPerUnit", "pages", "bones", "slots", "animations");
        var reader = new SkeletonReader(file.Get("pixelsPerUnit", 100f));
        if (reader.PixelsPerUnit <= 0)
        {
            throw file.Error("pixelsPerUnit", "It must be more than 0.");
        }

        // The array is filled at once, so all regions are known before the slots need them.
        AtlasPage[] pages = [.. file.Items("pages").Select(reader.ReadPage)];
        if (pages.Length == 0)
        {
            throw file.Error("pages", "A skeleton needs at least one of \"pages\".");
        }

        Array.ForEach(file.Items("bones"), reader.ReadBone);
        Array.ForEach(file.Items("slots"), reader.ReadSlot);
        FilePlace animations = file.Child("animations");
        SkeletonClip[] clips = [.. animations.Names.Select(clip => ClipReader.Read(reader, animations.Child(clip), clip))];
        return new SkeletonData(pages, [.. reader.Bones.Values], [.. reader.Slots.Values], clips) { Name = name };
    }

    /// <summary>
    /// Used for bones and attachments alike. Missing members leave the thing at the origin,
    /// unturned and at scale 1.
    /// </summary>
    public Placement ReadPlacement(FilePlace place) =>
        new(place.Get("position", Vector2.Zero) / PixelsPerUnit, place.Get("rotation", 0f), place.Scale("scale"));

    private static string NewName<T>(FilePlace place, OrderedDictionary<string, T> taken)
    {
        string name = place.Need<string>("name");
        return taken.ContainsKey(name) ? throw place.Error("name", $"\"{name}\" is there twice.") : name;
    }

    private AtlasPage ReadPage(FilePlace place)
    {
        place.AllowOnly("material", "size", "regions");
        var page = new AtlasPage(place.Need<string>("material"));
        Vector2 size = place.Need<Vector2>("size");
        FilePlace regions = place.Child("regions");
        foreach (string name in regions.Names)
        {
            Rect area = regions.Need<Rect>(name);
            // A region may touch the page's edge: on a page 256 wide, x 200 with width 56 fits and
            // 57 doesn't. A page with a region therefore has a size above 0, by which texture
            // coordinates are divided.
            if (area.X < 0 || area.Y < 0 || area.Width <= 0 || area.Height <= 0 || area.XMax > size.X || area.YMax > size.Y)
            {
                throw regions.Error(name, $"The region is empty or reaches beyond the page of {size.X} x {size.Y} pixels.");
            }

            if (!Regions.TryAdd(name, new AtlasRegion(page, size, area)))
            {
                throw regions.Error(name, $"\"{name}\" is there twice.");
            }
        }

        return page;
    }

    private void ReadBone(FilePlace place)
    {
        place.AllowOnly("name", "parent", "position", "rotation", "scale", "length", "active");
        string name = NewName(place, Bones);
        // The bone itself isn't in the dictionary yet, so it can't be its own parent, and no
        // circle of parents can arise.
        BoneSetup? parent = place.Has("parent") ? place.Find(Bones, "earlier bone", place.Need<string>("parent"), "parent") : null;
        Placement local = ReadPlacement(place);
        // The count is read before the bone is added, so the first gets index 0. The world matrix
        // is built as in SkeletonPose.Pose, and mesh weights are bound to it.
        Bones.Add(name, new BoneSetup
        {
            Name = name,
            Index = Bones.Count,
            Parent = parent,
            Local = local,
            World = local.ToMatrix() * (parent?.World ?? Matrix3x2.Identity),
            Length = place.Get("length", 0f) / PixelsPerUnit,
            IsActive = place.Get("active", true),
        });
    }

    private void ReadSlot(FilePlace place)
    {
        place.AllowOnly("name", "bone", "color", "dark", "additive", "attachments", "shows");
        string name = NewName(place, Slots);
        BoneSetup bone = place.Find(Bones, "bone", place.Need<string>("bone"), "bone");
        FilePlace listed = place.Child("attachments");
        // Read after the bone is found, because mesh weights convert vertices out of its space.
        Attachment[] attachments = [.. listed.Names.Select(key => AttachmentReader.Read(this, listed.Child(key), key, bone))];
        // A missing "shows" means the first attachment, if there is one, while an explicit null
        // leaves the slot empty. That is why the names are searched: Has can't tell the two apart.
        Slots.Add(name, new SlotSetup
        {
            Name = name,
            Index = Slots.Count,
            Bone = bone,
            Color = place.Get("color", Color.White),
            DarkColor = place.Get("dark", Color.Black),
            IsAdditive = place.Get("additive", false),
            Attachments = attachments,
            Attachment = place.Names.Contains("shows") ? AttachmentReader.Named(place, "shows", attachments) : attachments.FirstOrDefault(),
        });
    }
}
