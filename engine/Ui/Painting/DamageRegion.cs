using SkiaSharp;

namespace Engine.Ui;

/// <summary>The few rectangles of the picture that have to be painted again.</summary>
internal sealed class DamageRegion
{
    private const int MostAreas = 6;

    private readonly List<SKRectI> m_Areas = [];

    public IReadOnlyList<SKRectI> Areas => m_Areas;

    public bool IsEmpty => m_Areas.Count == 0;

    public void Clear() => m_Areas.Clear();

    public void Add(SKRectI area)
    {
        if (area.Width <= 0 || area.Height <= 0)
        {
            return;
        }

        // Whatever touches it is painted with it; a union may touch others in turn.
        for (int i = 0; i < m_Areas.Count; i++)
        {
            if (m_Areas[i].IntersectsWithInclusive(area) || m_Areas.Count == MostAreas)
            {
                area.Union(m_Areas[i]);
                m_Areas.RemoveAt(i);
                i = -1;
            }
        }

        m_Areas.Add(area);
    }
}
