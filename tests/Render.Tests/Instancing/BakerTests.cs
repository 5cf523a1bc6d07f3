/*
 * Runs the baker with various options and skeleton texts and checks its exit code, its messages
 * and the asset it writes. Dancer holds the skeleton in a folder of its own and is given either
 * its standard text, the small Plain one, or a text with one piece replaced. Successful runs are
 * loaded back through Resources and compared with the skeleton's own pose; failed ones must leave
 * the folder as it was.
 */
using System.Numerics;
using Engine;
using Engine.Skeletons;
using Skeleton.Gpu;

namespace Render.Tests.Instancing;

public sealed class BakerTests : IDisposable
{
    /// <summary>
    /// Holds just what the tests below need: a duration that is no whole number of frames, events
    /// at its middle and end, and a dark colour that can't be baked.
    /// </summary>
    private const string Plain = """
        { "pages": [{ "material": "./art/skin", "size": [64, 64], "regions": { "box": [0, 0, 8, 8] } }],
          "bones": [{ "name": "root", "scale": 0 }],
          "slots": [{ "name": "box", "bone": "root", "dark": "#202020", "attachments": { "box": {} } }],
          "animations": { "go": { "duration": 0.74, "events": [{ "time": 0.37, "name": "half" }, { "time": 0.74, "name": "end" }] } } }
        """;

    private readonly PipelineStage m_Stage = new();

    public void Dispose() => m_Stage.Dispose();

    [Fact]
    public void TheAssetHasTheAnimationsEventsAndBonesOfTheSkeleton()
    {
        using var dancer = new Dancer();
        string output = Path.Combine(dancer.Folder, "new");
        Assert.Equal((0, ""), dancer.Bake("--fps", "20", "--mix", "500", "--output", output, "--texture", "art/picture"));
        SkeletonGpuDataAsset asset = Resources.Load<SkeletonGpuDataAsset>("new/dancer.baked")!;
        SkeletonGpuData data = asset.GetSkeletonGpuData()!;
        var pose = new SkeletonPose(SkeletonData.Parse(Dancer.Text, "dancer"));

        // One second at 20 frames a second has both ends, so 21 frames; "cast" starts at 21 and
        // "left" at 42.
        Assert.Equal(
            [("walk", 0, 21), ("cast", 21, 21), ("left", 42, 1)], data.animations![..3].Select(a => (a.name, a.frameOffset, a.frameCount)));
        AnimationEvent hit = Assert.Single(data.animations[1].events!);
        Assert.Equal((0.5f, "hit", 7, 1.5f, "火"), (hit.time, hit.name, hit.intValue, hit.floatValue, hit.stringValue));
        BoneData chest = data.GetBone("chest");
        // The pose hasn't been moved yet, so its bones still stand as in the bind pose. This has
        // to be checked before the call to Pose below.
        Assert.Equal((0.5f, 5, 0.5f, new Matrix4x4(pose.Bones[5].World)), (asset.mixDuration, chest.index, chest.length, chest.bindPose));
        pose.Pose(pose.Data.FindClip("cast"), 0.25f);
        // Frame 26 is the offset 21 of "cast" plus 0.25 seconds at 20 frames a second.
        Assert.Equal(new Matrix4x4(pose.FindBone("attack")!.World), data.GetBoneLocalTransform("attack", 26));
    }

    [Fact]
    public void AnAnimationIsStretchedToWholeFramesAndWhatIsNotNeededIsLeftOut()
    {
        using var dancer = new Dancer(Plain);
        // A warning doesn't make the run fail: the exit code stays 0.
        Assert.Equal((0, "warning: The dark colour of slot \"box\" isn't baked.\n"), dancer.Bake("--fps", "10", "--mode", "bone"));
        SkeletonGpuData data = Resources.Load<SkeletonGpuDataAsset>("dancer.baked")!.GetSkeletonGpuData()!;
        Animation go = data.FindAnimation("go")!;

        Assert.Equal((false, false, false, 8), (data.hasVertexColorAnim, data.hasUVAnim, data.hasAttackBone, go.frameCount));
        // 0.74 seconds at 10 frames a second are 7.4 intervals, rounded to 7, which gives 8
        // frames. The events move along, so the one at the middle goes from 0.37 to 0.35 and the
        // last stays at the end.
        Assert.Equal([0.35f, go.duration], go.events!.Select(e => e.time), (a, b) => Math.Abs(a - b) < 1e-6);
    }

    [Fact]
    public void AMeshWithoutPointsShowsNothing()
    {
        using var dancer = new Dancer(Plain.Replace("\"box\": {}", """ "box": { "points": [], "triangles": [] }"""));

        Assert.Equal((1, "error: The skeleton shows nothing in any frame.\n"), dancer.Bake());
    }

    [Theory]
    [InlineData("--fps 0", "", "", "--fps")]
    [InlineData("--fps 2000", "", "", "lower --fps")]
    [InlineData("--fps 2000000000", "", "", "lower --fps")]
    [InlineData("--mix 1001", "", "", "--mix")]
    [InlineData("--mode skin", "", "", "vertex or bone")]
    [InlineData("--loud", "", "", "--loud")]
    [InlineData("--output /dev/null/out", "", "", "/dev/null")]
    [InlineData("", "\"bones\": [", "\"bones\": [[", "dancer.skeleton.json")]
    [InlineData("", "\"walk\"", "\"\\ud800\"", "dancer.skeleton.json")]
    [InlineData("", "./art/skin", "shared/skin", "--texture")]
    [InlineData("", "./art/skin", "./\\u0000", "--texture")]
    [InlineData("", "\"bones\": [", """ "bones": [{"name":"a","scale":1e30}, {"name":"b","parent":"a","scale":1e30},""", "too large")]
    [InlineData("", "\"pixelsPerUnit\": 50", "\"pixelsPerUnit\": 0.0001", "too large")]
    [InlineData("", "\"low\": [", """} }, { "material": "b", "size": [64, 64], "regions": { "low": [""", "2 pages")]
    [InlineData("--mode bone", "{ \"elbow\": 1 }", """{ "elbow": 1, "hip": 2, "neck": 2, "shin": 2, "shin2": 2 }""", "--mode vertex")]
    public void AMistakeIsOneLineAndWritesNothing(string options, string right, string wrong, string hint)
    {
        // Replace throws on an empty search text, so rows that only test options use the text
        // unchanged.
        using var dancer = new Dancer(right == "" ? Dancer.Text : Dancer.Text.Replace(right, wrong));
        (int exitCode, string errors) = dancer.Bake(options.Split(' ', StringSplitOptions.RemoveEmptyEntries));

        Assert.Equal(1, exitCode);
        // The dot matches no line break and \z allows nothing after the last one, so a second line
        // or a stack trace would fail.
        Assert.Matches(@"\Aerror: .*\n\z", errors);
        Assert.Contains(hint, errors);
        // Only the skeleton itself may be there, so a failed run leaves no half-written asset.
        Assert.Equal([dancer.SkeletonPath], Directory.GetFiles(dancer.Folder));
    }
}
