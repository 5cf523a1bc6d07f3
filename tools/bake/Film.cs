/*
 * Samples every animation of a skeleton into frames that share one list of pieces. The constructor
 * poses each moment twice: ShownAt first finds what is drawn, PieceOrder merges that into Pieces,
 * and only then can Take record all pieces, hidden ones too. Both passes overwrite the one shared
 * pose, so whatever is needed from it is copied out before the next moment.
 */
using System.Numerics;
using Engine.Graphics;
using Engine.Skeletons;
using Skeleton.Gpu;

namespace Baker;

/// <summary>All animations of a skeleton, posed frame by frame.</summary>
internal sealed class Film
{
    private readonly SkeletonPose m_Pose;
    /// <summary>
    /// The moments of all animations in one row. The index here is the frame's number in the bake,
    /// and an animation's first index becomes its offset.
    /// </summary>
    private readonly List<(SkeletonClip Clip, float Time)> m_Moments = [];

    public Film(SkeletonData data, int fps)
    {
        m_Pose = new SkeletonPose(data);
        // AddMoments also fills m_Moments, so this has to run before anything reads the moments.
        Animations = data.Clips.Count > 0
            ? [.. data.Clips.Select(clip => AddMoments(clip, fps))]
            : throw new BakeException("The skeleton has no animation.");
        Piece[][] shown = [.. m_Moments.Select(moment => ShownAt(moment.Clip, moment.Time))];
        Pieces = PieceOrder.Merge(shown);
        Page = Pieces.SelectMany(piece => piece.Attachment.Pictures).Select(picture => picture.Page).Distinct().ToArray() switch
        {
            [] => throw new BakeException("The skeleton shows nothing in any frame."),
            [var only] => only,
            var pages => throw new BakeException($"The skeleton's pictures are on {pages.Length} pages; a baked one is drawn from one."),
        };
        // Take reads Pieces, so this must follow the merge. shown[i] belongs to moment i.
        Frames = [.. m_Moments.Select((moment, i) => Take(moment.Clip, moment.Time, shown[i]))];
        // Hidden pieces are among the positions, so the bounds cover them as well.
        Vector2[] all = [.. Frames.SelectMany(frame => frame.Positions)];
        (Least, Most) = (all.Aggregate(Vector2.Min), all.Aggregate(Vector2.Max));
    }

    public SkeletonData Data => m_Pose.Data;

    public IReadOnlyList<Animation> Animations { get; }

    /// <summary>From the back to the front; their vertices follow each other in the mesh.</summary>
    public Piece[] Pieces { get; }

    public AtlasPage Page { get; }

    public IReadOnlyList<Frame> Frames { get; }

    /// <summary>The lower left corner of what all frames cover.</summary>
    public Vector2 Least { get; }

    public Vector2 Most { get; }

    /// <summary>
    /// Comparing with the first frame is enough: if any two frames differ, at least one of them
    /// differs from the first.
    /// </summary>
    public bool ChangesColors => Frames.Any(frame => !frame.Colors.SequenceEqual(Frames[0].Colors));

    public bool ChangesUvs => Frames.Any(frame => !frame.Uvs.SequenceEqual(Frames[0].Uvs));

    /// <summary>For each vertex, the number of its piece.</summary>
    public IEnumerable<int> PieceOfVertices => Pieces.SelectMany((piece, i) => Enumerable.Repeat(i, piece.Attachment.VertexCount));

    private Animation AddMoments(SkeletonClip clip, int fps)
    {
        // For 1.01 seconds at 30 fps exact is 30.3, which gives 30 steps, 31 frames and a pace of
        // 1.01. Frame 15 is then posed at 15 * 1.01 / 30 = 0.505 seconds, and an event at 0.505
        // moves to 0.5.
        double exact = (double)clip.Duration * fps;
        // Checked as a double, before the cast to int below, which a huge duration would overflow.
        if (m_Moments.Count + exact >= BakedBytes.MostTexels)
        {
            throw new BakeException($"The animations have more than {BakedBytes.MostTexels} frames together: lower --fps.");
        }

        // The last frame must be the very end, or a loop would jump: the animation is stretched to whole frames.
        int steps = exact > 0 ? Math.Max(1, (int)Math.Round(exact)) : 0;
        // A tiny difference is float noise and not worth stretching for. This also covers a
        // duration of zero, where exact / steps would be 0 / 0: such a clip gets a single frame.
        double pace = Math.Abs(exact - steps) < 0.001 ? 1 : exact / steps;
        int first = m_Moments.Count;
        m_Moments.AddRange(Enumerable.Range(0, steps + 1).Select(i => (clip, i == steps ? clip.Duration : (float)(i * pace / fps))));
        // Dividing by the pace can push an event at the very end slightly past it, so events are
        // cut off at the baked duration.
        float end = new Animation(clip.Name, fps, first, steps + 1, null).duration;
        return new Animation(clip.Name, fps, first, steps + 1, [.. clip.Events.ToArray().Select(
            e => new AnimationEvent(Math.Min((float)(e.Time / pace), end), e.Name, e.IntValue, e.FloatValue, e.StringValue))]);
    }

    private Piece[] ShownAt(SkeletonClip clip, float time)
    {
        m_Pose.Pose(clip, time);
        // A slot without an attachment gives null > 0, which is false, so it drops out together
        // with attachments that have no vertices.
        return [.. m_Pose.DrawOrder.ToArray().Where(slot => slot.Drawn?.VertexCount > 0).Select(slot => new Piece(slot, slot.Drawn!))];
    }

    private Frame Take(SkeletonClip clip, float time, Piece[] shown)
    {
        m_Pose.Pose(clip, time);
        var positions = new Vector2[Pieces.Sum(piece => piece.Attachment.VertexCount)];
        List<Vector2> uvs = [];
        foreach ((Slot slot, TexturedAttachment attachment) in Pieces)
        {
            // uvs.Count is the number of vertices done so far, and so the place of this piece's
            // first position. That holds as long as each picture has one UV for each vertex.
            attachment.ComputeWorldVertices(slot, positions.AsSpan(uvs.Count, attachment.VertexCount));
            uvs.AddRange(attachment.PictureFor(slot).Uvs);
        }

        var colors = new Color32[Pieces.Length];
        // The array starts as zeros, which hide. Only the copies that fit this frame's draw order
        // get a colour, so a piece that is in the mesh twice shows once.
        foreach (int place in PieceOrder.Find(shown, Pieces))
        {
            colors[place] = VertexColors.Light(Pieces[place].Slot, Pieces[place].Attachment, premultiplied: true);
        }

        return new Frame([.. m_Pose.Bones.ToArray().Select(bone => bone.World)], positions, [.. uvs], colors);
    }
}
