using System.Numerics;

namespace Engine.Skeletons;

/// <summary>One skeleton: its bones and slots as they stand at one moment. It needs neither a scene nor materials.</summary>
public sealed class SkeletonPose
{
    private readonly Bone[] m_Bones;
    private readonly Slot[] m_Slots;
    private readonly Slot[] m_DrawOrder;

    /// <summary>Begins in the setup pose.</summary>
    public SkeletonPose(SkeletonData data)
    {
        Data = data;
        m_Bones = [.. data.Bones.Select(bone => new Bone(bone))];
        m_Slots = [.. data.Slots.Select(slot => new Slot(slot, this))];
        m_DrawOrder = new Slot[m_Slots.Length];
        Pose(null, 0);
    }

    public SkeletonData Data { get; }

    public ReadOnlySpan<Bone> Bones => m_Bones;

    /// <summary>In the order of the data.</summary>
    public ReadOnlySpan<Slot> Slots => m_Slots;

    /// <summary>The slots from the back to the front.</summary>
    public ReadOnlySpan<Slot> DrawOrder => m_DrawOrder;

    /// <summary>Tints all slots.</summary>
    public Color Color { get; set; } = Color.White;

    /// <summary>The moment of the animation that it shows, in seconds.</summary>
    public float Time { get; private set; }

    public Bone? FindBone(string name) => m_Bones.FirstOrDefault(bone => bone.Setup.Name == name);

    public Slot? FindSlot(string name) => m_Slots.FirstOrDefault(slot => slot.Setup.Name == name);

    /// <summary>Takes the pose of an animation at a time, whatever it was before; without an animation, the setup pose.</summary>
    public void Pose(SkeletonClip? clip, float time)
    {
        if (clip != null && !Data.Clips.Contains(clip))
        {
            throw new ArgumentException($"Animation \"{clip.Name}\" isn't one of skeleton \"{Data.Name}\".", nameof(clip));
        }

        Time = time;
        foreach (Bone bone in m_Bones)
        {
            bone.Local = bone.Setup.Local;
        }

        foreach (Slot slot in m_Slots)
        {
            slot.Color = slot.Setup.Color;
            slot.Attachment = slot.Setup.Attachment;
        }

        m_Slots.CopyTo(m_DrawOrder, 0);
        clip?.Apply(this, time);
        foreach (Bone bone in m_Bones)
        {
            Matrix3x2 local = bone.Local.ToMatrix();
            bone.World = bone.Setup.Parent is { } parent ? local * m_Bones[parent.Index].World : local;
        }
    }

    internal void Reorder(int[] slots)
    {
        for (int i = 0; i < slots.Length; i++)
        {
            m_DrawOrder[i] = m_Slots[slots[i]];
        }
    }
}
