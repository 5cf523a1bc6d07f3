using System.Numerics;
using Engine.Skeletons;

namespace Baker;

/// <summary>The mesh at rest and the bones that move each vertex from there: what bone animation draws.</summary>
internal sealed class Rig
{
    private const int MostInfluences = 4;

    /// <summary>How far a vertex may stray from its true place, as a share of the skeleton's size.</summary>
    private const float Tolerance = 0.005f;

    private readonly Matrix3x2[] m_Rest;

    /// <exception cref="BakeException">Four bones for a vertex don't give the skeleton's true poses.</exception>
    public Rig(Film film)
    {
        // A bone with scale 0 at rest can't be inverted; for vertices bound to it alone, the identity serves as well.
        m_Rest = [.. film.Data.Bones.Select(bone => Math.Abs(bone.World.GetDeterminant()) > 1e-4f ? bone.World : Matrix3x2.Identity)];
        Vertices = [.. film.Pieces.SelectMany(InfluencesOf).Select(Bind)];
        Check(film);
    }

    public Vertex[] Vertices { get; }

    /// <summary>For each bone, the transform that takes a vertex from its rest position to its position in the frame.</summary>
    public IEnumerable<Matrix3x2> MovesIn(Frame frame) =>
        m_Rest.Zip(frame.Bones, (rest, posed) => Matrix3x2.Invert(rest, out Matrix3x2 undo) ? undo * posed : posed);

    private static IEnumerable<Influence[]> InfluencesOf(Piece piece)
    {
        if (piece.Attachment is not MeshAttachment { IsWeighted: true } mesh)
        {
            return piece.Attachment.LocalVertices.ToArray().Select(local => new[] { new Influence(piece.Slot.Bone.Index, local, 1) });
        }

        var vertices = new Influence[mesh.VertexCount][];
        for (int vertex = 0, next = 0, influence = 0; vertex < vertices.Length; vertex++)
        {
            vertices[vertex] = new Influence[mesh.Bones[next++]];
            foreach (ref Influence one in vertices[vertex].AsSpan())
            {
                Vector3 local = mesh.Influences[influence++];
                one = new Influence(mesh.Bones[next++], local.AsVector2(), local.Z);
            }
        }

        return vertices;
    }

    private Vertex Bind(Influence[] all)
    {
        Influence[] kept = [.. all.OrderByDescending(one => one.Weight).Take(MostInfluences)];
        float total = kept.Sum(one => one.Weight);
        return new Vertex(
            all.Aggregate(Vector2.Zero, (sum, one) => sum + (Vector2.Transform(one.Local, m_Rest[one.Bone]) * one.Weight)),
            [.. kept.Select(one => (one.Bone, one.Weight / total))]);
    }

    private void Check(Film film)
    {
        float allowed = Tolerance * Vector2.Distance(film.Least, film.Most);
        foreach (Frame frame in film.Frames)
        {
            Matrix3x2[] moves = [.. MovesIn(frame)];
            foreach ((int i, int piece) in film.PieceOfVertices.Index())
            {
                (Vector2 rest, (int Bone, float Weight)[] weights) = Vertices[i];
                Vector2 moved = weights.Aggregate(
                    Vector2.Zero, (sum, one) => sum + (Vector2.Transform(rest, moves[one.Bone]) * one.Weight));
                if (frame.Colors[piece] != default && Vector2.Distance(moved, frame.Positions[i]) > allowed)
                {
                    throw new BakeException(
                        $"Four bones a vertex don't move attachment \"{film.Pieces[piece].Attachment.Name}\" right: use --mode vertex.");
                }
            }
        }
    }

    /// <param name="Rest">In the skeleton's space.</param>
    /// <param name="Weights">The strongest first.</param>
    public sealed record Vertex(Vector2 Rest, (int Bone, float Weight)[] Weights);

    private readonly record struct Influence(int Bone, Vector2 Local, float Weight);
}
