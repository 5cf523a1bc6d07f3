/*
 * Plays the knight's animations through a game loop and checks the events they raise and the time
 * they reach. The constructor prepares one knight whose event names land in m_Heard; a test then
 * calls Play or fills the component from stored fields, runs frames, and looks at the list, the
 * clip or the skeleton. The last test runs no frame: it poses the skeleton itself and compares the
 * instructions built from it.
 */
using Engine.Skeletons;

namespace Engine.Tests.Skeletons;

public sealed class PlayingTests : IDisposable
{
    private readonly GameLoop m_Loop = new();
    private readonly List<string> m_Heard = [];
    private readonly SkeletonAnimation m_Knight;

    public PlayingTests()
    {
        m_Knight = new SceneObject("knight").AddComponent<SkeletonAnimation>();
        m_Knight.Data = Knight.Parse();
        m_Knight.Happened.AddListener(happening => m_Heard.Add(happening.Name));
    }

    [Theory]
    [InlineData("kick", true, 0.125f, "start hit end start hit end start hit", 1)]
    [InlineData("kick", true, 3, "start hit end start hit end start hit", 1)]
    [InlineData("kick", false, 3, "start hit end", 4)]
    [InlineData("stand", true, 3, "still", 0)]
    public void EventsComeOnceALapAtAnyFrameRate(string animation, bool loop, float step, string heard, float time)
    {
        m_Knight.Play(animation, loop);
        // Nine seconds pass at either step, as 72 frames of 0.125 or 3 frames of 3. Kick lasts 4
        // seconds, so looping ends at 9 - 2 * 4 = 1, while a single run stays at 4.
        for (float passed = 0; passed < 9; passed += step)
        {
            m_Loop.RunFrame(step);
        }

        Assert.Equal((heard, time), (string.Join(' ', m_Heard), m_Knight.Skeleton!.Time));
    }

    [Theory]
    [InlineData("", 1)]
    [InlineData(", \"loop\": false", 4)]
    public void ASkeletonOfASceneLoopsUnlessItIsToldNotTo(string setting, float time)
    {
        var fields = new StoredReader("scene", (_, _) => m_Knight.Data);
        fields.Fill(m_Knight, StoredReader.Parse($$"""{ "skeleton": "knight", "animation": "kick"{{setting}} }""", "scene"));
        m_Knight.Initialize(overwrite: true);
        // Five seconds are one more than a lap of kick: looping leaves 5 - 4 = 1, otherwise the
        // time stops at 4.
        m_Loop.RunFrame(5);
        Assert.Equal(time, m_Knight.Skeleton!.Time);
    }

    [Fact]
    public void AListenerThatPlaysSomethingElseEndsTheOldEvents()
    {
        m_Knight.Happened.AddListener(_ => m_Knight.Play("stand"));
        m_Knight.Play("kick");
        Assert.False(m_Knight.Play("fly"));
        // Kick raises "hit" within its first second, so two seconds would bring it if the old clip
        // still played.
        m_Loop.RunFrame(2);

        Assert.Equal(["start"], m_Heard);
        Assert.Equal("stand", m_Knight.Clip!.Name);
    }

    [Fact]
    public void AnInstructionTellsOfClippingAndOfASequencesNextPicture()
    {
        SkeletonPose skeleton = m_Knight.Skeleton!;
        Assert.True(At(0).HasSameGeometry(At(0.4f)));
        Assert.False(At(0).HasSameGeometry(At(0.5f)));
        Assert.False(At(2).HasClipping);
        Assert.True(At(3).HasClipping);
        // The 2 is the place of "mask" in the draw order leg, body, mask, fire. Naming "fire" as
        // separator splits the instruction before it.
        Assert.Equal([(-1, true), (2, false)], At(3).Submeshes.Select(part => (part.PreActiveClippingSource, part.ForceSeparate)));

        RenderInstruction At(float time)
        {
            // A new one for each call, because the single skeleton is posed again while earlier
            // instructions are still being compared.
            var instruction = new RenderInstruction();
            skeleton.Pose(skeleton.Data.FindClip("kick"), time);
            instruction.Build(skeleton, [], [skeleton.FindSlot("fire")!], immutableTriangles: false);
            return instruction;
        }
    }

    public void Dispose() => m_Loop.Dispose();
}
