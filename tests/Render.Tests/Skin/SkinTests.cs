/*
 * Compares the two skeleton components, SkeletonAnimation and SkeletonAnimationGPUSkin, in what
 * they draw, which materials they use, what they send to the shader and how they end. Each test
 * builds its own PipelineStage, adds puppets through Add and advances time with RunFrame before it
 * reads pixels, materials or messages. A change to a puppet is therefore looked at only after a
 * further frame.
 */
using System.Numerics;
using Engine;
using Engine.Graphics;
using Engine.Rendering;
using Engine.Skeletons;
using Skeleton.Gpu;

namespace Render.Tests.Skin;

public sealed class SkinTests
{
    public static TheoryData<Type> BothKinds => [typeof(SkeletonAnimation), typeof(SkeletonAnimationGPUSkin)];

    /// <summary>
    /// The same animation is drawn by both components, and the pictures after one second are
    /// compared. The first check needs more than 40 changed pixels between start and pose, since
    /// two puppets that never moved would also look alike. The second lets at most two pixels
    /// differ between the components.
    /// </summary>
    [Theory]
    [InlineData("wave", false)]
    [InlineData("wave", true)]
    [InlineData("swap", false)]
    [InlineData("appear", false)]
    public void TheShaderSkinsAsTheProcessorDoes(string animation, bool singleSubmesh)
    {
        using var stage = new PipelineStage(hasWindow: true);
        stage.AddCamera("main");
        (byte[] start, byte[] posed) = Pictures(typeof(SkeletonAnimation));
        (_, byte[] skinned) = Pictures(typeof(SkeletonAnimationGPUSkin));

        Assert.True(CountDifferent(start, posed) > 40);
        Assert.InRange(CountDifferent(posed, skinned), 0, 2);

        (byte[] Start, byte[] End) Pictures(Type kind)
        {
            // Both calls share one stage, so each puppet is switched off at the end and can't
            // appear in the next one's pictures.
            SkeletonAnimation puppet = Add(kind, Puppet.Create());
            (puppet.TintBlack, puppet.SingleSubmesh) = (true, singleSubmesh);
            puppet.Play(animation, loop: false);
            stage.RunFrame(0);
            byte[] first = stage.Device.ReadPixels();
            stage.RunFrame(1);
            Assert.Empty(stage.Messages);
            // No frame runs between this and the return, so the pixels read there still show the
            // pose at one second.
            puppet.Owner.SetActive(false);
            return (first, stage.Device.ReadPixels());
        }
    }

    [Fact]
    public void OnlyTheBonesAreSentWhileTheGeometryStays()
    {
        using var stage = new PipelineStage();
        SkeletonAnimation puppet = Add(typeof(SkeletonAnimationGPUSkin), Puppet.Create());
        MeshRenderer renderer = puppet.GetComponent<MeshRenderer>()!;
        puppet.Play("wave");
        stage.RunFrame(0);
        Material material = renderer.OwnMaterials[1]!;
        Mesh mesh = puppet.GetComponent<MeshFilter>()!.SharedMesh!;
        // Cleared after the first frame has built the mesh, so that a later value other than 0 can
        // come only from the animation.
        mesh.ChangedStreams = 0;
        float[] built = Values("_WorldToBone");
        Matrix3x2 arm = puppet.Skeleton!.FindBone("arm")!.World;
        // Each bone takes eight floats, so 56..64 is the entry at index 7. The first four hold the
        // matrix with M21 before M12, the next two the position, and the last two stay 0.
        Assert.Equal([arm.M11, arm.M21, arm.M12, arm.M22, 0.8f, 0.1f, 0, 0], built[56..64]);
        // Nothing has moved yet, so both arrays hold the same pose. Later only _BoneToWorld may
        // change, while _WorldToBone keeps the pose the mesh was built in.
        Assert.Equal(built, Values("_BoneToWorld"));

        stage.RunFrame(0.5f);
        // The frame before this has already done the work of the new pose, so the counter covers a
        // single repeated update, which must allocate nothing.
        long allocated = GC.GetAllocatedBytesForCurrentThread();
        puppet.LateUpdateMesh();

        Assert.Equal(allocated, GC.GetAllocatedBytesForCurrentThread());
        Assert.Equal((material, 0), (renderer.OwnMaterials[1], mesh.ChangedStreams));
        Assert.Equal(built, Values("_WorldToBone"));
        Assert.NotEqual(built, Values("_BoneToWorld"));
        // The bones belong to the renderer's own material. The page's material is shared through
        // the data and must not receive them.
        Assert.Equal(default, puppet.Data!.Pages[1].Material!.GetVector(ShaderProperty.ToId("_BoneToWorld")));

        // ToArray takes a snapshot, so the values kept in built can't change along with the
        // material.
        float[] Values(string name) => material.Properties.Find(ShaderProperty.ToId(name), out _).ToArray();
    }

    [Theory]
    [MemberData(nameof(BothKinds))]
    public void MaterialsFollowSeparatorsAndOverrides(Type kind)
    {
        using var stage = new PipelineStage();
        SkeletonAnimation puppet = Add(kind, Puppet.Create());
        Material first = puppet.Data!.Pages[0].Material!;
        Assert.Equal("a b", Materials());
        // The separator cuts the run of slots that use "a" in two, which gives that material
        // twice.
        puppet.SeparatorSlots.Add(puppet.Skeleton!.FindSlot("ghost")!);
        Assert.Equal("a a b", Materials());
        // The slot "glow" now uses the first page's material and joins the run before it. Page "b"
        // disappears, and just the cut at the separator remains.
        puppet.CustomSlotMaterials[puppet.Skeleton.FindSlot("glow")!] = first;
        Assert.Equal("a a", Materials());
        // Overrides are applied after slot materials: "glow", which was given the first material,
        // turns into "c" as well.
        puppet.CustomMaterialOverrides[first] = new Material(first) { Name = "c" };
        Assert.Equal("c c", Materials());
        // Clearing the state must leave separators and overrides in place, as they are settings
        // and not part of the pose.
        puppet.ClearState();
        Assert.Equal("c c", Materials());
        // A single submesh ignores the separator, so the two entries become one.
        puppet.SingleSubmesh = true;
        Assert.Equal("c", Materials());

        string Materials()
        {
            stage.RunFrame();
            return string.Join(' ', puppet.GetComponent<MeshRenderer>()!.SharedMaterials.Select(material => material!.Name));
        }
    }

    [Theory]
    [MemberData(nameof(BothKinds))]
    public void ASkeletonGoesQuietlyWithItsDataItsRendererOrItself(Type kind)
    {
        using var stage = new PipelineStage(hasWindow: true);
        stage.AddCamera("main");
        // Each way to end a puppet gets a new one, because the one before can't be used again.
        Action<SkeletonAnimation>[] ends =
        [
            puppet => puppet.Data!.Destroy(),
            puppet => puppet.GetComponent<MeshFilter>()!.Destroy(),
            puppet => puppet.GetComponent<MeshRenderer>()!.Destroy(),
            puppet => puppet.Destroy(),
            puppet => puppet.Owner.Destroy(),
        ];
        foreach (Action<SkeletonAnimation> end in ends)
        {
            SkeletonAnimation puppet = Add(kind, Puppet.Create());
            puppet.Play("swap", loop: false);
            stage.RunFrame();
            Assert.NotEqual(".", stage.ColorAt(0.25f, 0.5f));
            end(puppet);
            stage.RunFrame();
            Assert.Empty(stage.Messages);
            // A second, longer frame catches work that was left waiting and would touch the
            // destroyed object only now.
            stage.RunFrame(1);
            Assert.Empty(stage.Messages);
            Assert.Equal(".", stage.ColorAt(0.25f, 0.5f));
        }
    }

    [Fact]
    public void MoreBonesThanTheShaderHoldsAreReportedOnceForEachSkeleton()
    {
        using var stage = new PipelineStage(hasWindow: true);
        stage.AddCamera("main");
        SkeletonAnimation puppet = Add(typeof(SkeletonAnimationGPUSkin), WithBones(128));
        stage.RunFrame();
        Assert.Empty(stage.Messages);

        // 128 bones were accepted above, so 129 is the smallest count that must be reported.
        puppet.Data = WithBones(129);
        Add(typeof(SkeletonAnimationGPUSkin), WithBones(200)).Name = "giant";
        stage.RunFrame();
        // The messages are sorted before the comparison, so the test doesn't depend on which
        // skeleton is updated first.
        Assert.Equal(
            [
                "[SkeletonAnimationGPUSkin] giant: skeleton \"puppet\" has 200 bones, but its shader holds only 128.",
                "[SkeletonAnimationGPUSkin] puppet: skeleton \"puppet\" has 129 bones, but its shader holds only 128.",
            ],
            stage.Messages.Order());
        puppet.Data = WithBones(128);
        stage.RunFrame();
        Assert.Empty(stage.Messages);

        // Puts extra bones right behind the root, named from "9" to count - 1. The puppet's own
        // nine bones complete the number: for 128 that is 119 + 9. The count must be at least 9,
        // and the replaced text must match the puppet's text exactly, or no bone is added.
        static SkeletonData WithBones(int count) => Puppet.Create(Puppet.Text.Replace(
            """{ "name": "root" },""",
            """{ "name": "root" },""" + string.Concat(Enumerable.Range(9, count - 9).Select(i => $$"""{ "name": "{{i}}" },"""))));
    }

    /// <summary>
    /// Asks for the base class, which finds either kind. The puppet is moved to z = 5 to stand in
    /// front of the camera.
    /// </summary>
    private static SkeletonAnimation Add(Type kind, SkeletonData data)
    {
        SkeletonAnimation puppet = new SceneObject("puppet", kind).GetComponent<SkeletonAnimation>()!;
        puppet.Transform.Position = new Vector3(0, 0, 5);
        puppet.Data = data;
        return puppet;
    }

    /// <summary>
    /// Takes four bytes as one pixel and counts it when any channel differs by more than 2.
    /// Differences of (2, 0, 1, 0) are ignored, while (3, 0, 0, 0) counts once. Subtracting bytes
    /// gives an int, so nothing wraps around.
    /// </summary>
    private static int CountDifferent(byte[] a, byte[] b) =>
        a.Zip(b, (x, y) => Math.Abs(x - y)).Chunk(4).Count(pixel => pixel.Max() > 2);
}
