/*
 * Loads a skeleton animation from files on disk, through a scene and through Resources, and checks
 * what the scene object shows, how its clone lives on and when the data is released. The
 * constructor fills a fresh temporary folder and registers it with Resources, and Dispose deletes
 * that folder again. The scene file itself is written inside the test, because it differs by
 * component type.
 */
using Engine;
using Engine.Rendering;
using Engine.Skeletons;

namespace Render.Tests.Skin;

public sealed class SkeletonSceneTests : IDisposable
{
    private readonly string m_Folder = Directory.CreateTempSubdirectory("skeletons").FullName;

    public SkeletonSceneTests()
    {
        // Only the quoted names are replaced, so both pages of this skeleton point at the one
        // material beside it. The bare variant below keeps "b", which no file provides.
        Write("puppets/whole.skeleton.json", Puppet.Text.Replace("\"a\"", "\"./white\"").Replace("\"b\"", "\"./white\""));
        Write("puppets/bare.skeleton.json", Puppet.Text.Replace("\"a\"", "\"./white\""));
        Write("puppets/white.material.json", """{ "shader": "shaders/SkeletonSkin" }""");
        Resources.AddFolder(m_Folder);
    }

    [Theory]
    [InlineData("SkeletonAnimation")]
    [InlineData("SkeletonAnimationGPUSkin")]
    public void ASceneFilePlaysASkeletonAndItsCloneOutlivesIt(string type)
    {
        Write("scenes/puppet.json", $$"""
            { "objects": [ { "name": "Puppet", "components": [
              { "type": "Transform", "position": [0, 0, 5] },
              { "type": "{{type}}", "skeleton": "puppets/whole", "animation": "swap",
                "loop": false, "timeScale": 2, "separators": ["glow"] }
            ] } ] }
            """);
        using var stage = new PipelineStage(hasWindow: true);
        stage.AddCamera("main");
        Task<IReadOnlyList<SceneObject>> adding = stage.Loop.World.AddScene("puppet");
        // Loading advances with the frames, and a step of 0 keeps the animation at its start
        // meanwhile.
        while (!adding.IsCompleted)
        {
            stage.RunFrame(0);
        }

        Assert.Null(adding.Exception);
        SceneObject first = stage.Loop.World.Find("Puppet")!;
        stage.RunFrame(0.25f);
        SkeletonAnimation clone = first.Clone().GetComponent<SkeletonAnimation>()!;
        first.Destroy();
        stage.RunFrame(0.25f);
        stage.RunFrame(0.125f);

        // The clone counts its own time from zero: (0.25 + 0.125) * 2 = 0.75. The frame of 0.25
        // that ran before it was cloned adds nothing.
        Assert.Equal((0.75f, 2), (clone.Skeleton!.Time, clone.GetComponent<MeshRenderer>()!.SharedMaterials.Count));
        Assert.Equal("rgb", stage.ColorAt(0.25f, 0.5f));

        SkeletonData data = clone.Data!;
        clone.Owner.Destroy();
        // The last user of the data is gone now, and the check allows two frames for the release
        // to happen.
        stage.RunFrame();
        stage.RunFrame();
        Assert.True(data.IsDestroyed && data.Pages[0].Material!.IsDestroyed);
    }

    [Fact]
    public void AMissingMaterialIsAnErrorThatNamesItsPage() => Assert.Equal(
        "puppets/bare.skeleton.json, $.pages[1].material: There is no Material \"b\".",
        Assert.Throws<FormatException>(() => Resources.Load<SkeletonData>("puppets/bare")).Message);

    public void Dispose() => Directory.Delete(m_Folder, recursive: true);

    private void Write(string name, string text)
    {
        string path = Path.Combine(m_Folder, name);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllText(path, text);
    }
}
