using System.Numerics;

namespace Engine.Tests.Scene;

public class TransformTests
{
    [Fact]
    public void Placement_survives_a_new_parent_and_follows_it()
    {
        using var loop = new GameLoop();
        Transform parent = new SceneObject("parent").Transform;
        Transform child = new SceneObject("child").Transform;
        parent.LocalPosition = new Vector3(10, 0, 0);
        parent.LocalScale = new Vector3(2, 2, 2);
        child.Position = new Vector3(4, 6, 0);

        child.SetParent(parent);
        Assert.Equal(new Vector3(4, 6, 0), child.Position);
        Assert.Equal(new Vector3(-3, 3, 0), child.LocalPosition);

        parent.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, MathF.PI / 2);
        Assert.True(Vector3.Distance(new Vector3(4, -6, 0), child.Position) < 1e-4);
        Assert.Throws<ArgumentException>(() => parent.SetParent(child));
        Assert.Equal([parent.Owner], loop.World.Roots);
    }
}
