using Engine.Input;

namespace Render.Tests.Scenes;

/// <summary>The scene that shows the pipeline to people.</summary>
public sealed class CamerasSceneTests
{
    [Fact]
    public void DayAndNightShareTheWindowUntilTheNightIsSwitchedOff()
    {
        using var stage = new PipelineStage(hasWindow: true);
        Task loading = stage.Loop.World.LoadScene("cameras");
        stage.Loop.RunUntil(() => loading.IsCompleted);
        Assert.True(loading.IsCompletedSuccessfully, loading.Exception?.ToString());

        stage.RunFrame();
        Assert.Empty(stage.Messages);
        Assert.Equal(["frame", "+Film camera", "-Film camera", "+Day", "-Day", "+Blossoms", "-Blossoms", "+Camera", "-Camera", "+Fireflies", "-Fireflies", "end"], stage.Events);
        Assert.Equal(("gb", "."), (stage.ColorAt(0.02f, 0.95f), stage.ColorAt(0.98f, 0.98f)));

        // The key is pressed and released within one frame.
        stage.Loop.Input.Report(InputEvent.KeyDown(Key.D3));
        stage.Loop.Input.Report(InputEvent.KeyUp(Key.D3));
        stage.RunFrame();
        Assert.Equal("gb", stage.ColorAt(0.98f, 0.98f));
        Assert.DoesNotContain("+Fireflies", stage.Events);
    }
}
