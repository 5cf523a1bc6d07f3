/*
 * Turns one animation into a clip: timelines, which are functions that each write one property of
 * a pose for a given time, and events sorted by time. Read goes through bones, slots, draw order
 * and events, and ReadKeys reads the keys of every timeline. Both ReadKeys and ReadEvent push
 * m_LastTime forward, so the duration can be settled only after them. Bone timelines change what
 * the pose already holds, which relies on SkeletonPose.Pose restoring the setup pose before it
 * applies a clip.
 */
using System.Globalization;
using System.Numerics;

namespace Engine.Skeletons;

/// <summary>Reads one animation.</summary>
internal sealed class ClipReader(SkeletonReader skeleton, KeyCurve usualCurve)
{
    private readonly List<Timeline> m_Timelines = [];
    private float m_LastTime;

    public static SkeletonClip Read(SkeletonReader skeleton, FilePlace place, string name)
    {
        place.AllowOnly("duration", "curve", "bones", "slots", "drawOrder", "events");
        // The animation's curve is the default for its timelines, and linear is the default for
        // the animation.
        var reader = new ClipReader(skeleton, ReadCurve(place, KeyCurve.Linear));
        FilePlace bones = place.Child("bones");
        foreach (string bone in bones.Names)
        {
            reader.ReadBone(bones.Child(bone), bones.Find(skeleton.Bones, "bone", bone, bone).Index);
        }

        FilePlace slots = place.Child("slots");
        foreach (string slot in slots.Names)
        {
            reader.ReadSlot(slots.Child(slot), slots.Find(skeleton.Slots, "slot", slot, slot));
        }

        if (reader.ReadKeys(place, "drawOrder", reader.ReadOrder) is { } orders)
        {
            // Given the empty array, Reorder changes nothing and the setup order stays.
            reader.m_Timelines.Add((pose, time) => pose.Reorder(orders.Held(time, [])));
        }

        // The array is filled at once, so event times have reached m_LastTime before the duration
        // is read. Events at the same time keep their order in the file.
        ClipEvent[] events = [.. place.Items("events").Select(reader.ReadEvent).OrderBy(happening => happening.Time)];
        float duration = place.Get("duration", reader.m_LastTime);
        // A clip may run on after its last key, but not stop before it: with the last key at 1.5,
        // a duration of 2 is accepted and 1 is an error.
        return duration >= reader.m_LastTime
            ? new SkeletonClip(name, duration, [.. reader.m_Timelines], events)
            : throw place.Error("duration", $"It ends before its last key or event, at {reader.m_LastTime}.");
    }

    private static KeyCurve ReadCurve(FilePlace place, KeyCurve fallback) => place.Get<string?>("curve", null) switch
    {
        null => fallback,
        "linear" => KeyCurve.Linear,
        "smooth" => KeyCurve.Smooth,
        "step" => KeyCurve.Step,
        _ => throw place.Error("curve", "A curve is linear, smooth or step."),
    };

    /// <summary>
    /// Keys are relative to the setup pose: angles and moves are added, scales multiplied. A setup
    /// scale of 2 with a key of 1.5 gives 3. The functions capture the bone's index, not a bone, so
    /// they work on any pose of this skeleton.
    /// </summary>
    private void ReadBone(FilePlace place, int bone)
    {
        place.AllowOnly("rotate", "move", "scale");
        if (ReadKeys(place, "rotate", (keys, key) => keys.Need<float>(key)) is { } angles)
        {
            m_Timelines.Add((pose, time) => pose.Bones[bone].Local.Rotation += angles.Mixed(time, float.Lerp));
        }

        if (ReadKeys(place, "move", (keys, key) => keys.Need<Vector2>(key) / skeleton.PixelsPerUnit) is { } moves)
        {
            m_Timelines.Add((pose, time) => pose.Bones[bone].Local.Position += moves.Mixed(time, Vector2.Lerp));
        }

        if (ReadKeys(place, "scale", (keys, key) => keys.Scale(key)) is { } scales)
        {
            m_Timelines.Add((pose, time) => pose.Bones[bone].Local.Scale *= scales.Mixed(time, Vector2.Lerp));
        }
    }

    /// <summary>
    /// Unlike bone keys, these replace the setup values. Attachments can't be mixed, so they are
    /// held, and a key whose value is null empties the slot.
    /// </summary>
    private void ReadSlot(FilePlace place, SlotSetup slot)
    {
        place.AllowOnly("color", "shows");
        if (ReadKeys(place, "color", (keys, key) => keys.Need<Color>(key)) is { } colors)
        {
            m_Timelines.Add((pose, time) => pose.Slots[slot.Index].Color = colors.Mixed(time, Color.Lerp));
        }

        if (ReadKeys(place, "shows", (keys, key) => AttachmentReader.Named(keys, key, slot.Attachments)) is { } shown)
        {
            m_Timelines.Add((pose, time) => pose.Slots[slot.Index].Attachment = shown.Held(time, slot.Attachment));
        }
    }

    /// <summary>The named slots are reordered among the positions that they have in the setup pose; the others stay.</summary>
    private int[] ReadOrder(FilePlace keys, string key)
    {
        int[] named = [.. keys.Need<string[]>(key).Select(name => keys.Find(skeleton.Slots, "slot", name, key).Index)];
        // A repeated name could put one slot in two positions and lose another: 2, 1, 2 among
        // three slots would end as 0, 2, 2.
        if (named.Distinct().Count() < named.Length)
        {
            throw keys.Error(key, "A slot is there twice.");
        }

        int[] order = [.. Enumerable.Range(0, skeleton.Slots.Count)];
        // The sorted indices are the free positions, filled in the order of the names. With four
        // slots, naming 3 and then 1 fills positions 1 and 3, which gives 0, 3, 2, 1.
        foreach ((int position, int slot) in named.Order().Zip(named))
        {
            order[position] = slot;
        }

        return order;
    }

    private ClipEvent ReadEvent(FilePlace place)
    {
        place.AllowOnly("time", "name", "int", "float", "string");
        float time = place.Need<float>("time");
        if (time < 0)
        {
            throw place.Error("time", "It lies before the start.");
        }

        m_LastTime = Math.Max(m_LastTime, time);
        string name = place.Need<string>("name");
        return new ClipEvent(time, name, place.Get("int", 0), place.Get("float", 0f), place.Get<string?>("string", null));
    }

    /// <summary>
    /// Gives null when the member is missing or holds no keys, so that the caller adds no timeline.
    /// </summary>
    private Keys<T>? ReadKeys<T>(FilePlace owner, string member, Func<FilePlace, string, T> readValue)
    {
        FilePlace keys = owner.Child(member);
        List<float> times = [];
        List<T> values = [];
        foreach (string key in keys.Names.Where(name => name != "curve"))
        {
            // Signs, exponents and spaces aren't accepted, so no time is negative. Parsing can
            // still yield infinity or NaN, hence the second test. Times must rise strictly, which
            // also rejects "1" followed by "1.0".
            if (!float.TryParse(key, NumberStyles.AllowDecimalPoint, CultureInfo.InvariantCulture, out float time)
                || !float.IsFinite(time) || (times.Count > 0 && time <= times[^1]))
            {
                throw keys.Error(key, $"\"{key}\" must be a time in seconds, later than the one before.");
            }

            times.Add(time);
            values.Add(readValue(keys, key));
            m_LastTime = Math.Max(m_LastTime, time);
        }

        return times.Count == 0 ? null : new Keys<T>([.. times], [.. values], ReadCurve(keys, usualCurve));
    }
}
