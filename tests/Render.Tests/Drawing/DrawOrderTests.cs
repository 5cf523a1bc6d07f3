/*
 * Checks the order in which a frame draws its renderers, and which of the depth, opaque and
 * transparent lists each one lands in. The tests build a stage with a camera, add squares through
 * AddSquare, run a frame and then read the recorded draw commands back through Lists. A square is
 * recognised by the name of its material, so two squares that share a material appear under the
 * same name.
 */
using Engine;
using Engine.Graphics;
using Engine.Rendering;

namespace Render.Tests.Drawing;

public sealed class DrawOrderTests
{
    /// <summary>
    /// Queue 2500 still lands in the depth and opaque lists and 2501 in the transparent one, so the
    /// two heads stand on either side of the border.
    /// </summary>
    private const string Opaque = "#pragma queue 2500\n#pragma pass DepthOnly\n#pragma pass SRPDefaultUnlit\n#pragma pass Unknown\n";
    private const string Transparent = "#pragma queue 2501\n#pragma pass ForwardBase\n";

    /// <summary>Each renderer: name, sorting layer, queue, priority, distance. The result: what each list draws, in order.</summary>
    [Theory]
    [InlineData("submission decides last", "a 0 3000 0 5, b 0 3000 0 5, c 0 3000 0 5", "a b c")]
    [InlineData("far things first", "a 0 3000 0 2, b 0 3000 0 6, c 0 3000 0 4", "b c a")]
    [InlineData("priority before distance", "a 0 3000 1 6, b 0 3000 0 2, c 0 3000 -1 4", "c b a")]
    [InlineData("queue before priority", "a 0 3001 0 6, b 0 3000 5 2", "b a")]
    [InlineData("layer before queue", "a 1 3000 0 6, b 0 3500 0 2, c -1 4000 0 2", "c b a")]
    public void TransparentThingsAreSorted(string rule, string renderers, string expected)
    {
        using var stage = new PipelineStage();
        stage.AddCamera("main");
        foreach (string renderer in renderers.Split(", "))
        {
            string[] parts = renderer.Split(' ');
            MeshRenderer square = AddSquare(stage, parts[0], Transparent, float.Parse(parts[4]), int.Parse(parts[2]));
            square.SortingLayer = int.Parse(parts[1]);
            square.Priority = int.Parse(parts[3]);
        }

        stage.RunFrame();

        // In the last row c has the highest queue, 4000, but is drawn first because its layer is
        // -1; a, on layer 1, comes last.
        Assert.True(expected == Lists(stage)[2], $"{rule}: {Lists(stage)[2]}");
    }

    [Fact]
    public void WhatIsHiddenLeavesTheOthersInOrderAndComesBackLast()
    {
        using var stage = new PipelineStage();
        stage.AddCamera("main");
        MeshRenderer[] squares = [.. "abcde".Select(name => AddSquare(stage, $"{name}", Transparent, 5))];
        // All squares are equally far, so only submission decides. Taking out a, b and d leaves c
        // and e; b then returns behind them, not in its old place.
        squares[1].Enabled = squares[0].Enabled = squares[3].Enabled = false;
        squares[1].Enabled = true;

        stage.RunFrame();

        Assert.Equal("c e b", Lists(stage)[2]);
    }

    [Fact]
    public void NearOpaqueThingsGoFirstAndEquallyFarOnesByMaterial()
    {
        using var stage = new PipelineStage();
        stage.AddCamera("main");
        MeshRenderer first = AddSquare(stage, "a", Opaque, 5);
        AddSquare(stage, "b", Opaque, 5);
        // The third square now reports itself as "a". It is drawn next to the first one, ahead of
        // b, although b was added earlier.
        AddSquare(stage, "c", Opaque, 5).SharedMaterial = first.SharedMaterial;
        AddSquare(stage, "d", Opaque, 1);

        stage.RunFrame();

        Assert.Equal(["d a a b", "d a a b", ""], Lists(stage));
    }

    [Fact]
    public void QueueTagAndLayerDecideWhichListDraws()
    {
        using var stage = new PipelineStage();
        Camera camera = stage.AddCamera("main");
        // Clears bit 3 alone, so the camera sees all layers but the third-numbered one used below.
        camera.CullingMask = ~(1 << 3);
        AddSquare(stage, "opaque", Opaque, 5);
        AddSquare(stage, "transparent", Transparent, 5);
        AddSquare(stage, "behind", Opaque, 11);
        AddSquare(stage, "unknown", "#pragma pass Legacy\n", 5);
        AddSquare(stage, "unseen layer", Opaque, 5).Owner.Layer = 3;
        AddSquare(stage, "hidden", Opaque, 5).Owner.SetActive(false);

        stage.RunFrame();

        Assert.Equal(["opaque", "opaque", "transparent"], Lists(stage));
    }

    [Fact]
    public void RendererWithoutItsFilterDrawsNothing()
    {
        using var stage = new PipelineStage();
        stage.AddCamera("main");
        MeshRenderer square = AddSquare(stage, "a", Opaque, 5);
        MeshFilter filter = square.GetComponent<MeshFilter>()!;
        stage.RunFrame();

        filter.Destroy();
        stage.RunFrame();
        stage.RunFrame();
        // Three frames have run, yet one set of three lists is expected: the commands are those of
        // the last frame only.
        Assert.Equal(["", "", ""], Lists(stage));

        // The destroyed filter still gives its mesh, and a new filter is enough to bring the same
        // renderer back.
        square.Owner.AddComponent<MeshFilter>().SharedMesh = filter.SharedMesh;
        stage.RunFrame();
        Assert.Equal(["a", "a", ""], Lists(stage));
    }

    private static MeshRenderer AddSquare(PipelineStage stage, string name, string head, float distance, int? queue = null)
    {
        var material = new Material(Shader.FromGlsl(name, head)) { Name = name };
        // Without a given queue the material keeps the one it already has.
        material.RenderQueue = queue ?? material.RenderQueue;
        return stage.AddSquare(new Color32(255, 255, 255), new Rect(-1, -1, 2, 2), distance, material: material);
    }

    /// <summary>The materials of the depth, opaque and transparent lists.</summary>
    private static string[] Lists(PipelineStage stage) =>
        [.. stage.Rendering.Context.Commands.Where(c => c.Kind == RenderCommandKind.DrawRenderers)
            .Select(c => string.Join(' ', ((RendererList)c.Subject!).Materials))];
}
