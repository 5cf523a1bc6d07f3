/*
 * Loads the scene "cameras" into a stage with a window and checks the order of its cameras, the
 * brightness of both halves of the window and the effect of a key. Brightness sums the pixels of
 * one half, so the halves are compared with each other and not with fixed colours.
 */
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
        // Loading needs running frames to get on, so the loop runs until the task ends, even if it
        // fails; the next line then shows the exception.
        stage.Loop.RunUntil(() => loading.IsCompleted);
        Assert.True(loading.IsCompletedSuccessfully, loading.Exception?.ToString());

        stage.RunFrame();
        // RunFrame has cleared the messages, so this speaks of the one frame after loading.
        Assert.Empty(stage.Messages);
        Assert.Equal(
            [
                "frame", "+Film camera", "-Film camera", "+Day", "-Day", "+Blossoms", "-Blossoms",
                "+Camera", "-Camera", "+Fireflies", "-Fireflies", "end",
            ],
            stage.Events);
        // The right half starts at column 32 and must have less than half the light of the left
        // one. After the key it must have more than that, and the fireflies' camera no longer
        // begins.
        Assert.True(Brightness(stage, PipelineStage.Width / 2) < Brightness(stage, 0) / 2);

        // The key is pressed and released within one frame.
        stage.Loop.Input.Report(InputEvent.KeyDown(Key.D3));
        stage.Loop.Input.Report(InputEvent.KeyUp(Key.D3));
        stage.RunFrame();
        Assert.True(Brightness(stage, PipelineStage.Width / 2) > Brightness(stage, 0) / 2);
        Assert.DoesNotContain("+Fireflies", stage.Events);
    }

    /// <summary>The sum of all colours of half the window, from a column on.</summary>
    private static long Brightness(PipelineStage stage, int firstColumn)
    {
        byte[] pixels = stage.Device.ReadPixels();
        long sum = 0;
        for (int i = 0; i < pixels.Length; i++)
        {
            // Byte 277, for instance, belongs to pixel 69, which is column 5 of the second row,
            // and is its green. Every fourth byte is alpha and adds nothing.
            int column = i / 4 % PipelineStage.Width;
            sum += i % 4 != 3 && column >= firstColumn && column < firstColumn + (PipelineStage.Width / 2) ? pixels[i] : 0;
        }

        return sum;
    }
}
