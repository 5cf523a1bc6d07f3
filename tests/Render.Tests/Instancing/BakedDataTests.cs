/*
 * Reads baked skeleton data from bytes written by hand as hex, and checks the animations, bones,
 * textures and material that come out of it. HandBaked supplies the pieces, which the tests join
 * whole, cut, damaged or with false counts, and GetSkeletonGpuData does the reading. Bad input has
 * to end in an InvalidDataException before large memory or textures are made, except for a wrong
 * attack matrix count, which is only logged. The last test follows the textures through reloading,
 * clearing and destroying the asset.
 */
using System.Numerics;
using Engine;
using Engine.Assets;
using Engine.Graphics;
using Skeleton.Gpu;
using static Render.Tests.Instancing.HandBaked;

namespace Render.Tests.Instancing;

public sealed class BakedDataTests : IDisposable
{
    private readonly PipelineStage m_Stage = new();

    public void Dispose() => m_Stage.Dispose();

    [Fact]
    public void BytesPutTogetherByHandAreReadAndBound()
    {
        // The two extra bytes at the end must not disturb the reading or cause a message.
        SkeletonGpuDataAsset asset = Asset(Whole + "DEAD");
        SkeletonGpuData data = asset.GetSkeletonGpuData()!;

        // Each offset is the sum of the frame counts before it: 31, then 31 + 6 = 37, then 38.
        // "empty" adds nothing, so "buzz" starts at 38 too, and the total is 40.
        Assert.Equal(
            [("walk", 0, 31, 30, 4), ("hit", 31, 6, 10, 1), ("still", 37, 1, 30, null), ("empty", 38, 0, 0, null), ("buzz", 38, 2, 16, 1)],
            data.animations!.Select(a => (a.name, a.frameOffset, a.frameCount, a.fps, a.events?.Length)));
        Animation walk = data.FindAnimation("walk")!;
        // 31 frames have 30 intervals between them, so at 30 frames a second the duration is one
        // second.
        Assert.Equal((0.033333335f, 1f), (walk.frameInterval, walk.duration));
        Assert.Equal(
            [(0, "a", 0, 0, null), (0.25f, "b", 7, 1.5f, "火")],
            walk.events![..2].Select(e => (e.time, e.name, e.intValue, e.floatValue, e.stringValue)));
        Assert.Equal(Bytes("003C004000420044 0045004600470048"), data.vertextAnimTexture!.CopyTexels());
        Assert.Equal(Enumerable.Repeat(Bytes("11223344"), 6).SelectMany(texel => texel), data.vertexColorTexture!.CopyTexels());
        Assert.Equal(Bytes("0038003400000000"), data.uvTexture!.CopyTexels());
        Assert.Equal([(2, 1), (3, 2), (1, 1)], TexturesOf(data).Select(texture => (texture!.Width, texture.Height)));
        // Texels hold data that the shader looks up one by one, so filtering must not blend
        // neighbours.
        Assert.All(TexturesOf(data), texture => Assert.Equal(FilterMode.Point, texture!.FilterMode));

        Material material = asset.sharedMaterial!;
        Assert.Equal(TexturesOf(data), SlotsOf(material));
        Assert.True(material.IsInstanced && material.IsKeywordEnabled("_VERTEX_COLOR_ANIM") && material.IsKeywordEnabled("_UV_ANIM"));
        Assert.Empty(m_Stage.Messages);
    }

    [Fact]
    public void OnlyTheAttackBoneIsKnownAndAFlipOnlyMovesIt()
    {
        SkeletonGpuDataAsset asset = Asset();
        asset.bonesData = [new BoneData { name = "hip", bindPose = Matrix4x4.CreateScale(9) }, new BoneData { name = "arm", length = 2 }];
        SkeletonGpuData data = asset.GetSkeletonGpuData()!;
        var second = new Matrix4x4(1, 4, 0, 0, 2, 5, 0, 0, 0, 0, 1, 0, 3, 6, 0, 1);

        Assert.Equal(second, data.GetBoneLocalTransform("attack", 1));
        // Flipping negates the x offset in M41 and leaves the rest of the matrix, its rotation
        // part included, as it was.
        Assert.Equal(second with { M41 = -3 }, data.GetBoneLocalTransform("attack", 1, flipX: true));
        Assert.Equal(new Vector3(5, 6, 0), data.GetBoneWorldPos("attack", 0));
        Assert.Equal((Matrix4x4.CreateScale(9), second), (data.GetBoneLocalTransform(1), data.GetBoneLocalTransform(0, frame: 1)));
        // The matrices cover frames 0 and 1. Outside them the result is a zero matrix, with no
        // message, as the single message expected below confirms.
        Assert.All([-1, 2], frame => Assert.Equal(default, data.GetBoneLocalTransform("attack", frame)));
        Assert.Equal(default, data.GetBoneLocalTransform("arm", 0));
        Assert.Equal(["Only attack bone is available, requested: arm"], m_Stage.Messages);
        Assert.Equal([0, 0, 2, 0], Enumerable.Range(-1, 4).Select(data.GetBoneLength));
        // An unknown name gives a BoneData without a name instead of failing.
        Assert.Equal((2, 2f, null), (data.GetBoneCount(), data.GetBone("arm").length, data.GetBone("leg").name));
    }

    [Theory]
    [InlineData("00000000", 0)]
    [InlineData("29000000", 41)]
    public void AfterAnInvalidAttackCountNoMatricesAreRead(string count, int told)
    {
        // No matrices follow the count here, so the reader must go straight on to the next flag.
        // That the UV animation is still found proves it kept its place. 41 is one more than the
        // 40 frames of all animations.
        SkeletonGpuData data = Asset(Animations + Poses + "01" + count + "00" + Uvs).GetSkeletonGpuData()!;

        Assert.Equal((false, false, true), (data.hasAttackBone, data.hasVertexColorAnim, data.hasUVAnim));
        Assert.Equal(
            [$"[SkeletonGpuData] hand Invalid totalFrameCount={told}, expected max=40. The asset may need re-baking."], m_Stage.Messages);
    }

    [Theory]
    [InlineData("FFFFFF7F" + Poses + "000000", "2147483647 animations")]
    [InlineData("FFFFFFFF" + Poses + "000000", "-1 animations")]
    [InlineData("01000000 0161 00000000 01000000 1E000000 FFFFFF7F" + Poses + "000000", "2147483647 events")]
    [InlineData("01000000 0161 00000000 01000000 00000000 00000000" + Poses + "000000", "0 frames a second")]
    [InlineData("01000000 0161 00000000 FFFFFF7F 1E000000 00000000" + Poses + "01 FFFFFF7F 0000", "2147483647 attack matrices")]
    [InlineData("00000000 00400000 00200000 00000040 000000", "1073741824 bytes")]
    [InlineData("00000000 FFFFFFFF FFFFFFFF 08000000 0000000000000000 000000", "-1 x -1 texture")]
    [InlineData("00000000" + Poses + "00 01 05000000 02000000 10000000 FCFDFFFFFFFFFFFF 1111222233334444 00", "5 x 2 texture")]
    public void CountsAndSizesAreNotTrusted(string hex, string complaint)
    {
        SkeletonGpuDataAsset asset = Asset(hex);
        // The asset is built before measuring, and the counter covers this thread alone, so tests
        // running beside this one don't add to it.
        long before = GC.GetAllocatedBytesForCurrentThread();

        Assert.Contains(complaint, Assert.Throws<InvalidDataException>(() => asset.GetSkeletonGpuData()).Message);
        // The claimed counts would need far more than this one megabyte, so they must be checked
        // before anything is allocated for them.
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 1 << 20);
    }

    [Fact]
    public void BytesThatAreCutOrDamagedFailCleanlyAndMakeNoTexture()
    {
        byte[] whole = Bytes(Whole);
        // Every shorter prefix has to be refused, from no bytes at all to one byte too few.
        Assert.All(Enumerable.Range(0, whole.Length), length => Assert.False(IsRead(whole[..length])));

        // The fixed seed makes the same damage on each run.
        var random = new Random(13);
        int refused = Enumerable.Range(0, 2000).Count(_ =>
        {
            byte[] damaged = [.. whole];
            // The start is at most four bytes before the end and the length at most four, so the
            // span never runs over.
            random.NextBytes(damaged.AsSpan(random.Next(whole.Length - 3), random.Next(1, 5)));
            return !IsRead(damaged);
        });
        // Some damage only changes values and reads well, so both outcomes must occur in fair
        // numbers.
        Assert.InRange(refused, 200, 1800);

        static bool IsRead(byte[] bytes)
        {
            SkeletonGpuDataAsset asset = Asset(Convert.ToHexString(bytes));
            // Instance ids are handed out in sequence. If the next mesh gets the following number,
            // the failed read made no texture or other numbered object in between. Any other kind
            // of exception escapes and fails the test.
            int lastMade = new Mesh().InstanceId;
            try
            {
                return asset.GetSkeletonGpuData() != null;
            }
            catch (InvalidDataException)
            {
                Assert.Equal(lastMade + 1, new Mesh().InstanceId);
                return false;
            }
        }
    }

    [Fact]
    public void ReloadedDataLivesUntilTheAssetGoes()
    {
        SkeletonGpuDataAsset asset = Asset();
        Material material = asset.sharedMaterial!;
        SkeletonGpuData first = asset.GetSkeletonGpuData()!;
        asset.animationDataAsset = new ByteAsset([1]);
        // A reload that fails must leave the earlier data and the material's textures in place.
        Assert.Throws<InvalidDataException>(() => asset.GetSkeletonGpuData(realod: true));
        Assert.Same(first, asset.GetSkeletonGpuData());
        Assert.Equal(TexturesOf(first), SlotsOf(material));

        asset.animationDataAsset = new ByteAsset(Bytes(Animations + Poses + "000000"));
        SkeletonGpuData[] all = [first, asset.GetSkeletonGpuData(realod: true)!, asset.GetSkeletonGpuData(realod: true)!];
        // The first data has three textures. The two reloads have neither colours nor UVs, so
        // OfType drops their nulls and leaves one each: five in all.
        Texture[] textures = [.. all.SelectMany(TexturesOf).OfType<Texture>()];
        Assert.False(material.IsKeywordEnabled("_VERTEX_COLOR_ANIM") || material.IsKeywordEnabled("_UV_ANIM"));
        asset.Clear();
        Assert.Null(asset.GetSkeletonGpuData());

        var foreign = new Texture2D(1, 1, TextureFormat.Rgba32, [0, 0, 0, 0]);
        // A texture set by someone else has to stay in its slot when the asset clears out its own.
        material.SetTexture(SkeletonGpuData.UV_TEX, foreign);
        asset.Destroy();
        Assert.Equal([null, null, foreign], SlotsOf(material));
        // Reloading, clearing and destroying have left all five alive up to here; they go with the
        // next frame.
        Assert.Equal(5, textures.Count(texture => texture.IsAlive()));
        m_Stage.RunFrame();
        Assert.DoesNotContain(textures, texture => texture.IsAlive());
        Assert.All(all, data => Assert.Null(data.animations));
    }

    private static Texture?[] TexturesOf(SkeletonGpuData data) => [data.vertextAnimTexture, data.vertexColorTexture, data.uvTexture];

    /// <summary>
    /// The slots come in the same order as in TexturesOf, so the two arrays can be compared
    /// directly.
    /// </summary>
    private static Texture?[] SlotsOf(Material material) =>
        Array.ConvertAll(["_AnimTex", "_VertColorTex", "_UVTex"], name => material.GetTexture(ShaderProperty.ToId(name)));
}
