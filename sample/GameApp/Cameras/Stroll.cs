/*
 * Moves its object between two x positions at a steady speed, setting out to the left, and turns
 * the sprite to match the direction.
 */
using System.Numerics;
using Engine;
using Engine.Rendering;

namespace GameApp;

/// <summary>Walks to and fro, hopping a little. The picture looks to the left.</summary>
internal sealed class Stroll : Component
{
    [Stored("from")]
    private float m_From;

    [Stored("to")]
    private float m_To;

    [Stored("speed")]
    private float m_Speed = 0.3f;

    [Stored("hop")]
    private float m_Hop = 0.05f;

    private float m_Ground;
    private bool m_GoesRight;

    /// <summary>
    /// Hops are measured from this height, as the position read back in each frame already holds
    /// the last hop.
    /// </summary>
    protected override void OnStart() => m_Ground = Transform.LocalPosition.Y;

    protected override void OnFrame()
    {
        Vector3 place = Transform.LocalPosition;
        place.X += (m_GoesRight ? 1 : -1) * m_Speed * Time.Delta;
        // Only the bound ahead is tested, so a step beyond it turns the walk once and not again on
        // the way back.
        if (m_GoesRight ? place.X > m_To : place.X < m_From)
        {
            m_GoesRight = !m_GoesRight;
        }

        place.Y = m_Ground + (MathF.Abs(MathF.Sin(Time.Now * 6)) * m_Hop);
        Transform.LocalPosition = place;
        if (Owner.TryGetComponent(out SpriteRenderer? sprite) && sprite.FlipX != m_GoesRight)
        {
            sprite.FlipX = m_GoesRight;
        }
    }
}
