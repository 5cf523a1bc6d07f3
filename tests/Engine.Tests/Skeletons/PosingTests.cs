/*
 * Puts the knight skeleton into poses at chosen times and compares bones, slots, vertices and
 * texture coordinates with numbers worked out by hand. Most checks turn points into a short text
 * through the helpers at the end, so that a failure shows the whole shape at once. The last theory
 * damages the knight's text in one place and expects the parser to name that place.
 */
using System.Numerics;
using Engine.Skeletons;

namespace Engine.Tests.Skeletons;

public sealed class PosingTests
{
    /// <summary>
    /// xUnit makes a new instance for each case, so a test starts from an unposed knight and no
    /// pose leaks into the next.
    /// </summary>
    private readonly SkeletonPose m_Knight = new(Knight.Parse());

    [Fact]
    public void PicturesStandUprightWithTheirPivotOnTheBone()
    {
        Assert.Equal("-1,2 -1,6 1,6 1,2", Vertices("body"));
        Assert.Equal("0,0.2 0,1 0.2,1 0.2,0.2", Uvs("body"));
        // These corners start at the lower right, where those of "body" start at the lower left:
        // the same outline, turned a quarter counterclockwise.
        Assert.Equal("2,2 0,2 0,4 2,4", Vertices("fire"));
    }

    [Fact]
    public void AWeightedMeshBendsBetweenItsBones()
    {
        Assert.Equal("-0.5,2 0.5,2 -0.5,1 0.5,1 -0.5,0 0.5,0", Vertices("leg"));
        Pose(1);
        // The shin has turned 90 degrees about (0,1), which takes (-0.5,1) to (0,0.5). The middle
        // row follows it with a weight of a quarter: 0.75 * (-0.5,1) + 0.25 * (0,0.5) =
        // (-0.375,0.875). The top row stays and the bottom row turns fully.
        Assert.Equal("-0.5,2 0.5,2 -0.375,0.875 0.375,1.125 1,0.5 1,1.5", Vertices("leg"));
    }

    [Theory]
    [InlineData(3, "5,3 2,6", "leg body mask fire", null, 0)]
    [InlineData(2, "4,3 2,6", "leg body mask fire", "half", 0)]
    [InlineData(1, "2,3 4,4", "fire body mask leg", "body", 0.5f)]
    [InlineData(0, "1,3 4,4", "leg body mask fire", "body", 1)]
    public void APoseDependsOnlyOnItsTime(float time, string handAndScale, string order, string? shown, float alpha)
    {
        // Two other poses come first, one of them far beyond the end, so that anything they leave
        // behind would spoil the result.
        Pose(1.5f);
        Pose(9);
        Pose(time);

        Matrix3x2 hand = m_Knight.FindBone("hand")!.World;
        // For a bone turned by a quarter, M12 and -M21 hold its scales along x and y, since the
        // cosine terms are zero.
        Assert.Equal(handAndScale, Text([hand.Translation, new Vector2(hand.M12, -hand.M21)]));
        Assert.Equal(order, string.Join(' ', m_Knight.DrawOrder.ToArray().Select(slot => slot.Setup.Name)));
        Assert.Equal(shown, m_Knight.FindSlot("body")!.Attachment?.Name);
        // The value drives green and blue as well as alpha; red stays at 1.
        Assert.Equal(new Color(1, alpha, alpha, alpha), m_Knight.FindSlot("body")!.Color);
    }

    [Fact]
    public void TheNextAnimationStartsFromTheSetupDrawOrder()
    {
        Pose(1);
        // At one second kick has moved "fire" to the front of the order, which the next clip must
        // not inherit.
        m_Knight.Pose(m_Knight.Data.FindClip("stand"), 0);
        Assert.Equal(m_Knight.Slots.ToArray(), m_Knight.DrawOrder.ToArray());
    }

    [Theory]
    [InlineData(0.4f, "0,0")]
    [InlineData(0.49999997f, "0.5,0")]
    [InlineData(1, "0,0")]
    public void ASequenceGoesRound(float time, string firstUv)
    {
        Pose(time);
        // The space ends the first pair, so that "0,0" can't match "0,0.5". A picture lasts half a
        // second: the largest float below 0.5 already counts as the second one, and at 1 the two
        // start over.
        Assert.StartsWith(firstUv + " ", Uvs("fire"));
    }

    /// <summary>
    /// Each case replaces a right piece of the text by a wrong one and gives part of the expected
    /// message. A grid of 1 by 3 cells, for example, has 2 * 4 = 8 corners, too many for the 3
    /// weights that are there.
    /// </summary>
    [Theory]
    [InlineData("\"pixelsPerUnit\": 10,", "\"pixelsPerUnit\": 10", "LineNumber: 2")]
    [InlineData("[20, 0, 10, 20]", "[20, 40, 10, 20]", "$.pages[0].regions.leg: The region is empty or reaches beyond")]
    [InlineData("\"parent\": \"thigh\"", "\"parent\": \"hand\"", "$.bones[2].parent: There is no earlier bone \"hand\"")]
    [InlineData("\"name\": \"shin\"", "\"name\": \"hip\"", "$.bones[2].name: \"hip\" is there twice")]
    [InlineData("\"rotation\": 90", "\"rotate\": 90", "$.bones[3].rotate: \"rotate\" isn't known here")]
    [InlineData("\"rotation\": 90", "\"rotation\": 90, \"rotation\": 0", "$.bones[3].rotation: The key is there twice")]
    [InlineData("\"rotation\": 90", "\"rotation\": 1e99", "$.bones[3].rotation")]
    [InlineData("\"name\": \"leg\", \"bone\": \"thigh\",", "\"name\": \"leg\",", "$.slots[0]: \"bone\" is missing")]
    [InlineData("\"grid\": [1, 2]", "\"grid\": [1, 3]", "$.slots[0].attachments.leg.weights: There are 3, not one for each of the 8")]
    [InlineData("{ \"shin\": 1 }", "{ \"shin\": 0 }", "$.slots[0].attachments.leg.weights: Entry [2]")]
    [InlineData("[0, -10]", "[0, -10], \"scale\": 0", "$.slots[0].attachments.leg.weights[1].shin: Nothing can be bound")]
    [InlineData("[[0, 1, 2]]", "[[0, 1, 3]]", "$.slots[1].attachments.half.triangles: Triangle [0]")]
    [InlineData("[\"low\", \"high\"]", "[\"low\", null]", "$.slots[3].attachments.fire.sequence: There is no region")]
    [InlineData("\"0\": 0, \"1\": 90", "\"1\": 0, \"0\": 90", "$.animations.kick.bones.shin.rotate.0: \"0\" must be a time")]
    [InlineData("\"2\": \"half\"", "\"2\": \"leg\"", "$.animations.kick.slots.body.shows.2: There is no attachment \"leg\"")]
    [InlineData("[\"fire\", \"leg\"]", "[\"fire\", \"fire\"]", "$.animations.kick.drawOrder.1: A slot is there twice")]
    [InlineData("\"kick\": {", "\"kick\": { \"duration\": 3,", "$.animations.kick.duration: It ends before")]
    public void AWrongFileIsAnErrorThatNamesThePlace(string right, string wrong, string message)
    {
        // If the right piece no longer occurs in the knight's text, nothing is replaced, nothing
        // is thrown and the case fails, so these pieces must follow changes to that text.
        FormatException error = Assert.Throws<FormatException>(() => SkeletonData.Parse(Knight.Text.Replace(right, wrong), "knight"));
        Assert.StartsWith("knight", error.Message);
        Assert.Contains(message, error.Message);
    }

    /// <summary>
    /// Adding 0f turns a negative zero into a plain one, which would otherwise be written as "-0".
    /// </summary>
    private static string Text(Vector2[] points) =>
        string.Join(' ', points.Select(p => FormattableString.Invariant($"{MathF.Round(p.X, 3) + 0f},{MathF.Round(p.Y, 3) + 0f}")));

    private void Pose(float time) => m_Knight.Pose(m_Knight.Data.FindClip("kick"), time);

    private string Vertices(string name)
    {
        Slot slot = m_Knight.FindSlot(name)!;
        var vertices = new Vector2[slot.Drawn!.VertexCount];
        slot.Drawn.ComputeWorldVertices(slot, vertices);
        return Text(vertices);
    }

    private string Uvs(string name)
    {
        Slot slot = m_Knight.FindSlot(name)!;
        return Text(slot.Drawn!.PictureFor(slot).Uvs.ToArray());
    }
}
