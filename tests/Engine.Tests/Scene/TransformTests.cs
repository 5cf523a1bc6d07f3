/*
 * Checks the arithmetic and the bookkeeping of transforms: keeping the world placement under a new
 * parent, replacing a transform by another kind, refusing parents that are gone, and ordering
 * siblings. The tests make objects in the world of the loop, set local values, move the transforms
 * about and compare the outcome. Where turns are involved they compare through Near, since the
 * results carry rounding errors.
 */
using System.Numerics;
using Engine.Ui;

namespace Engine.Tests.Scene;

public sealed class TransformTests : IDisposable
{
    private readonly GameLoop m_Loop = new();

    public void Dispose() => m_Loop.Dispose();

    [Fact]
    public void PlacementSurvivesANewParentAndFollowsIt()
    {
        Transform parent = new SceneObject("parent").Transform;
        Transform child = new SceneObject("child").Transform;
        parent.LocalPosition = new Vector3(10, 0, 0);
        parent.LocalScale = new Vector3(2, 2, 2);
        child.Position = new Vector3(4, 6, 0);

        child.SetParent(parent);
        Assert.Equal(new Vector3(4, 6, 0), child.Position);
        // (4 - 10) / 2 = -3 and 6 / 2 = 3: the parent's offset comes off first, then its scale.
        Assert.Equal(new Vector3(-3, 3, 0), child.LocalPosition);

        parent.LocalRotation = Turn(90);
        // The local (-3, 3) scaled by 2 is (-6, 6), turned by 90 degrees (-6, -6), and moved by 10
        // along x (4, -6).
        Near(new Vector3(4, -6, 0), child.Position);
        // A parent below its own child would close a circle. The refused call must leave the tree
        // as it was, with parent as the only root.
        Assert.Throws<ArgumentException>(() => parent.SetParent(child));
        Assert.Equal([parent.Owner], m_Loop.World.Roots);
    }

    // The child's own scale and rotation, then those of the old and the new parent.
    [Theory]
    [InlineData(1, 2, 30, 2, 2, 45, 0.5f, 0.5f, -90)]
    [InlineData(-1, 2, 0, 1, 1, 0, 1, 1, 0)]
    [InlineData(-3, 1, 20, 2, 2, 10, 1, 1, 75)]
    [InlineData(1, 1, 45, -1, 1, 0, 1, 1, 0)]
    [InlineData(1, 1, 0, 1, 1, 0, -2, 2, 45)]
    public void PlacementSurvivesTurnedScaledAndMirroredParents(
        float scaleX, float scaleY, float turn, float oldX, float oldY, float oldTurn, float newX, float newY, float newTurn)
    {
        Transform from = Make("from", new Vector3(5, 6, 7), oldX, oldY, oldTurn);
        Transform to = Make("to", new Vector3(-3, 2, 1), newX, newY, newTurn);
        Transform child = Make("child", new Vector3(1, 2, 3), scaleX, scaleY, turn);
        // Here the values of the child are meant as local ones; the next SetParent, without the
        // argument, has to keep the world placement that results.
        child.SetParent(from, keepWorldPlacement: false);
        Matrix4x4 before = child.LocalToWorld;
        child.SetParent(to);
        // The origin and the three unit points determine an affine matrix completely, so this
        // compares the placement without caring how it is split into turn and scale.
        foreach (Vector3 point in (Vector3[])[Vector3.Zero, Vector3.UnitX, Vector3.UnitY, Vector3.UnitZ])
        {
            Near(Vector3.Transform(point, before), Vector3.Transform(point, child.LocalToWorld));
        }
    }

    [Fact]
    public void AMirroredObjectKeepsItsScaleAndASkewedOneItsPlace()
    {
        Transform mirrored = Make("mirrored", Vector3.One, -1, 2, 0);
        mirrored.SetParent(Make("parent", Vector3.Zero, 1, 1, 0));
        Near(new Vector3(-1, 2, 1), mirrored.LocalScale);
        // A W near 1 or -1 means no turn, as a quaternion and its negative are the same rotation.
        // Scale (1, -2, 1) with a half turn would look the same, and this rules it out.
        Assert.True(Math.Abs(mirrored.LocalRotation.W) > 0.999f);

        Transform skewed = Make("skewed", new Vector3(4, 5, 6), 1, 1, 30);
        // Uneven scale at another angle than the child's would need a skew, which position,
        // rotation and scale can't express. So only place and rotation are checked, not the shape.
        skewed.SetParent(Make("stretched", new Vector3(1, 1, 0), 3, 1, 60));
        Near(new Vector3(4, 5, 6), skewed.Position);
        Assert.True(Math.Abs(Quaternion.Dot(Turn(30), skewed.Rotation)) > 0.999f);

        // A scale of 0 can't be divided out, so the child has to end up with its scale of 1, seen
        // once the parent is back to normal size.
        Transform shrunk = Make("shrunk", Vector3.Zero, 0, 0, 0);
        Transform child = Make("child", Vector3.One, 1, 1, 0);
        child.SetParent(shrunk);
        shrunk.LocalScale = Vector3.One;
        Near(Vector3.One, child.LocalScale);
    }

    [Fact]
    public void AReplacedTransformHandsOverItsPlaceAndSaysThatItIsGone()
    {
        Transform parent = new SceneObject("parent").Transform;
        var obj = new SceneObject("object");
        Transform old = obj.Transform;
        Transform child = new SceneObject("child").Transform;
        old.SetParent(parent);
        child.SetParent(old);
        old.LocalPosition = new Vector3(3, 4, 5);

        // Adding this component replaces the transform: parent and child must now refer to the new
        // one, and the position goes over to it.
        Transform place = obj.AddComponent<UiTransform>();
        Assert.Same(place, obj.Transform);
        Assert.Equal([place], parent.Children);
        Assert.Same(place, child.Parent);
        Assert.Equal(new Vector3(3, 4, 5), place.Position);
        Assert.Equal(new Vector3(3, 4, 5), obj.Clone().Transform.LocalPosition);
        // The old reference is dead for moving, for being a parent and for setting values, and the
        // failed calls must leave the parent's children unchanged.
        Assert.Contains("object", Assert.Throws<ObjectDisposedException>(() => old.SetParent(null)).Message);
        Assert.Throws<ObjectDisposedException>(() => child.SetParent(old));
        Assert.Throws<ObjectDisposedException>(() => old.LocalScale = Vector3.One);
        Assert.Equal([place], parent.Children);
    }

    [Fact]
    public void NothingHangsBelowADestroyedObject()
    {
        var parent = new SceneObject("parent");
        var child = new SceneObject("child");
        parent.DestroyNow();
        Assert.Throws<ObjectDisposedException>(() => child.Transform.SetParent(parent.Transform));
        // A transform can't be destroyed by itself, only along with its object.
        Assert.Throws<InvalidOperationException>(child.Transform.Destroy);
        child.DestroyNow();
        Assert.Throws<ObjectDisposedException>(() => child.Transform.SetParent(new SceneObject("live").Transform));
    }

    [Fact]
    public void BrothersChangePlaces()
    {
        Transform parent = new SceneObject("parent").Transform;
        Transform[] children = [.. "abc".Select(name => new SceneObject($"{name}").Transform)];
        foreach (Transform child in children)
        {
            child.SetParent(parent);
        }

        // From a, b, c this gives b, c, a; moving c to index 0 then gives c, b, a. The indices
        // follow at once, so a is at 2, b at 1 and c at 0.
        children[0].SetAsLastSibling();
        children[2].SiblingIndex = 0;
        Assert.Equal("cba", string.Concat(parent.Children.Select(c => c.Name)));
        Assert.Equal([2, 1, 0], children.Select(c => c.SiblingIndex));
    }

    private static Transform Make(string name, Vector3 position, float scaleX, float scaleY, float turn)
    {
        Transform transform = new SceneObject(name).Transform;
        transform.LocalPosition = position;
        transform.LocalScale = new Vector3(scaleX, scaleY, 1);
        transform.LocalRotation = Turn(turn);
        return transform;
    }

    /// <summary>
    /// Turns about the z axis, counterclockwise in the x-y plane: 90 degrees takes x to y.
    /// </summary>
    private static Quaternion Turn(float degrees) => Quaternion.CreateFromAxisAngle(Vector3.UnitZ, float.DegreesToRadians(degrees));

    private static void Near(Vector3 expected, Vector3 actual) =>
        Assert.True(Vector3.Distance(expected, actual) < 1e-4, $"{actual} isn't {expected}.");
}
