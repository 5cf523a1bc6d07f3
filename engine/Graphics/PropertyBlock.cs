using System.Numerics;
using System.Runtime.InteropServices;

namespace Engine.Graphics;

/// <summary>
/// Values for shader properties, by number. A renderer's or a draw's own values go before its material's,
/// and those before the global ones. Setting copies; cleared space is used again.
/// </summary>
public sealed class PropertyBlock
{
    private Entry[] m_Entries = [];
    private int m_Count;

    private ReadOnlySpan<Entry> Entries => m_Entries.AsSpan(0, m_Count);

    public void SetFloat(int id, float value) => Set(id, 1, new ReadOnlySpan<float>(ref value));

    public void SetVector(int id, Vector4 value) => Set(id, 4, MemoryMarshal.Cast<Vector4, float>(new ReadOnlySpan<Vector4>(ref value)));

    public void SetColor(int id, Color value) => SetVector(id, new Vector4(value.R, value.G, value.B, value.A));

    public void SetMatrix(int id, in Matrix4x4 value) =>
        Set(id, 16, MemoryMarshal.Cast<Matrix4x4, float>(new ReadOnlySpan<Matrix4x4>(in value)));

    /// <summary>In an instanced draw, one value for each instance.</summary>
    public void SetFloatArray(int id, ReadOnlySpan<float> values) => Set(id, 1, values);

    /// <inheritdoc cref="SetFloatArray"/>
    public void SetVectorArray(int id, ReadOnlySpan<Vector4> values) => Set(id, 4, MemoryMarshal.Cast<Vector4, float>(values));

    /// <summary>With null, the material's texture is used, or else white.</summary>
    public void SetTexture(int id, Texture? value)
    {
        ref Entry entry = ref Take(id);
        entry.Texture = value;
        entry.Length = 0;
    }

    public float GetFloat(int id) => Find(id, out _) is { Length: > 0 } values ? values[0] : 0;

    public Vector4 GetVector(int id) => Find(id, out _) is { Length: >= 4 } values ? new Vector4(values) : default;

    public Texture? GetTexture(int id)
    {
        foreach (ref readonly Entry entry in Entries)
        {
            if (entry.Id == id)
            {
                return entry.Texture;
            }
        }

        return null;
    }

    public void Clear()
    {
        foreach (ref Entry entry in m_Entries.AsSpan(0, m_Count))
        {
            entry.Texture = null;
        }

        m_Count = 0;
    }

    public void CopyFrom(PropertyBlock source)
    {
        Clear();
        SetAll(source);
    }

    /// <summary>Copies every value that the other block sets, and keeps the rest.</summary>
    internal void SetAll(PropertyBlock source)
    {
        foreach (ref readonly Entry entry in source.Entries)
        {
            if (entry.Length == 0)
            {
                SetTexture(entry.Id, entry.Texture);
            }
            else
            {
                Set(entry.Id, entry.Width, entry.Values);
            }
        }
    }

    /// <param name="id">The property.</param>
    /// <param name="width">How many numbers make one value.</param>
    /// <returns>All its numbers; nothing when it isn't set.</returns>
    internal ReadOnlySpan<float> Find(int id, out int width)
    {
        foreach (ref readonly Entry entry in Entries)
        {
            if (entry.Id == id)
            {
                width = entry.Width;
                return entry.Values;
            }
        }

        width = 0;
        return default;
    }

    /// <summary>Whether two blocks, either of which may be missing, say the same of a property.</summary>
    internal static bool AreEqual(PropertyBlock? a, PropertyBlock? b, int id) =>
        a?.GetTexture(id) == b?.GetTexture(id)
        && (a is null ? default : a.Find(id, out _)).SequenceEqual(b is null ? default : b.Find(id, out _));

    private void Set(int id, int width, ReadOnlySpan<float> values)
    {
        ref Entry entry = ref Take(id);
        entry.Texture = null;
        entry.Width = width;
        entry.Length = values.Length;
        if (entry.Numbers is null || entry.Numbers.Length < values.Length)
        {
            entry.Numbers = new float[values.Length];
        }

        values.CopyTo(entry.Numbers);
    }

    private ref Entry Take(int id)
    {
        for (int i = 0; i < m_Count; i++)
        {
            if (m_Entries[i].Id == id)
            {
                return ref m_Entries[i];
            }
        }

        if (m_Count == m_Entries.Length)
        {
            Array.Resize(ref m_Entries, Math.Max(4, m_Count * 2));
        }

        ref Entry entry = ref m_Entries[m_Count++];
        entry.Id = id;
        return ref entry;
    }

    private struct Entry
    {
        public int Id;
        public int Width;
        public int Length;
        public float[]? Numbers;
        public Texture? Texture;

        public readonly ReadOnlySpan<float> Values => Numbers.AsSpan(0, Length);
    }
}
