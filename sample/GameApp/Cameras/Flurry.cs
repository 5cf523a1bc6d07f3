/*
 * Scatters copies of one sprite over a rectangle and keeps them drifting, swaying, turning and
 * twinkling. OnCreate makes the motes as child objects, each with its own random start, pace and
 * phase. OnFrame then works out their places from the clock and these values, so no movement is
 * added up from frame to frame. The count, sprite, sizes and sorting layer are used at creation
 * alone, so a later change to them has no effect, while velocity, sway and spin are read anew in
 * each frame.
 */
using System.Numerics;
using Engine;
using Engine.Graphics;
using Engine.Rendering;

namespace GameApp;

/// <summary>Many small things that drift through an area: what leaves on one side comes back on the other.</summary>
internal sealed class Flurry : Component
{
    [Stored("sprite")]
    private Sprite? m_Sprite;

    [Stored("color")]
    private Color m_Color = Color.White;

    [Stored("count")]
    private int m_Count = 20;

    [Stored("area")]
    private Rect m_Area;

    [Stored("velocity")]
    private Vector2 m_Velocity;

    /// <summary>How far they swing to the sides.</summary>
    [Stored("sway")]
    private float m_Sway;

    /// <summary>The smallest and the largest scale.</summary>
    [Stored("sizes")]
    private Vector2 m_Sizes = Vector2.One;

    [Stored("sortingLayer")]
    private int m_SortingLayer;

    /// <summary>Turns in a second.</summary>
    [Stored("spin")]
    private float m_Spin;

    [Stored("twinkles")]
    private bool m_Twinkles;

    private Mote[] m_Motes = [];

    protected override void OnCreate()
    {
        // The same every time, so that pictures of the scene can be compared.
        var random = new Random(Name.Length + m_Count);
        m_Motes = [.. Enumerable.Range(0, m_Count).Select(_ => CreateMote(random))];
    }

    protected override void OnFrame()
    {
        foreach (Mote mote in m_Motes)
        {
            // The phase, from 0 to 1, shifts the clock by up to 20 seconds, so that the motes
            // don't swing, turn and twinkle in step.
            float time = Time.Now + (mote.Phase * 20);
            Vector2 place = mote.Start + (m_Velocity * mote.Pace * Time.Now);
            place.X += MathF.Sin(time * 0.9f) * m_Sway;
            place.Y += MathF.Cos(time * 0.7f) * m_Sway / 2;
            mote.Transform.LocalPosition = new Vector3(
                m_Area.X + Wrap(place.X - m_Area.X, m_Area.Width), m_Area.Y + Wrap(place.Y - m_Area.Y, m_Area.Height), 0);
            if (m_Spin != 0)
            {
                mote.Transform.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, time * m_Spin * MathF.Tau);
            }

            if (m_Twinkles)
            {
                // The factor swings between 0.1 and 1, so a mote dims without going out.
                mote.Renderer.Color = m_Color.WithAlpha(m_Color.A * (0.55f + (0.45f * MathF.Sin(time * 2))));
            }
        }
    }

    /// <summary>
    /// Floor, unlike a plain remainder, also brings negative values into range: with a length of
    /// 10, 12 gives 2 and -1 gives 9. The length must not be zero.
    /// </summary>
    private static float Wrap(float value, float length) => value - (MathF.Floor(value / length) * length);

    private Mote CreateMote(Random random)
    {
        var owner = new SceneObject($"{Name} mote") { Layer = Owner.Layer };
        owner.Transform.SetParent(Transform, keepWorldPlacement: false);
        // The order of the random draws is part of the picture: another draw in between would
        // change those that follow.
        owner.Transform.LocalScale = new Vector3(float.Lerp(m_Sizes.X, m_Sizes.Y, random.NextSingle()));
        SpriteRenderer renderer = owner.AddComponent<SpriteRenderer>();
        renderer.Sprite = m_Sprite;
        renderer.Color = m_Color;
        renderer.SortingLayer = m_SortingLayer;
        var start = new Vector2(m_Area.X + (random.NextSingle() * m_Area.Width), m_Area.Y + (random.NextSingle() * m_Area.Height));
        return new Mote(owner.Transform, renderer, start, 0.6f + (random.NextSingle() * 0.8f), random.NextSingle());
    }

    private sealed record Mote(Transform Transform, SpriteRenderer Renderer, Vector2 Start, float Pace, float Phase);
}
