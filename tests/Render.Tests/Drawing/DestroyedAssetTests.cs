/*
 * Destroys textures, shaders, materials and meshes while renderers still use them, and checks that
 * the draw is dropped and the device's objects are released. Shown is the common probe: it runs
 * and ends a frame, insists on no messages and reads the middle of the screen, where red means
 * drawn and the camera's blue background means skipped. A test therefore has to look at Messages
 * itself before it calls Shown if it expects one.
 */
using System.Numerics;
using Engine;
using Engine.Graphics;
using Engine.Rendering;

namespace Render.Tests.Drawing;

public sealed class DestroyedAssetTests : IDisposable
{
    /// <summary>
    /// Positions go to clip space unchanged, so a square from -1 to 1 fills the screen. The keyword
    /// changes no colour; it makes the material use a second program, which has to be released too.
    /// </summary>
    private const string Textured = """
        #pragma keywords _OTHER
        #pragma pass SRPDefaultUnlit
        #ifdef VERTEX
        in vec3 Position;
        void main() { gl_Position = vec4(Position.xy, 0.0, 1.0); }
        #endif
        #ifdef FRAGMENT
        uniform sampler2D _MainTex;
        out vec4 color;
        void main() { color = texture(_MainTex, vec2(0.5)); }
        #endif
        """;

    private readonly PipelineStage m_Stage = new(hasWindow: true);

    public DestroyedAssetTests() => m_Stage.AddCamera("main").BackgroundColor = new Color(0, 0, 1);

    public void Dispose() => m_Stage.Dispose();

    [Fact]
    public void WhatLosesAnAssetIsNotDrawnAndNothingStaysOnTheDevice()
    {
        var counts = new HashSet<int>();
        // Each round builds new assets and destroys a different one first: texture, shader,
        // material, then mesh.
        for (int first = 0; first < 4; first++)
        {
            var material = new Material(Shader.FromGlsl("textured", Textured)) { Texture = Red(1) };
            MeshRenderer square = m_Stage.AddSquare(default, new Rect(-1, -1, 2, 2), 5, material: material);
            Shown();
            material.EnableKeyword("_OTHER");
            Assert.Equal("r", Shown());

            // After the draw was recorded, and before it reaches the device.
            EngineObject[] assets = [material.Texture, material.Shader, material, square.GetComponent<MeshFilter>()!.SharedMesh!];
            var commands = CommandBuffer.Take();
            commands.DrawMesh((Mesh)assets[3], Matrix4x4.Identity, material, 0);
            m_Stage.Rendering.Context.Execute(commands);
            CommandBuffer.Return(commands);
            assets[first].Destroy();
            long draws = m_Stage.Device.Counters.Draws;
            m_Stage.Rendering.Context.Submit();
            Assert.Equal(draws, m_Stage.Device.Counters.Draws);
            Assert.Equal("b", Shown());

            // The asset from above is destroyed a second time here, which must do no harm.
            Array.ForEach(assets, asset => asset.Destroy());
            Shown();
            counts.Add(m_Stage.Device.Counters.LiveObjects);
            // Keeps the assets reachable until the count is taken, so the release is due to
            // Destroy and not to a garbage collection.
            GC.KeepAlive(assets);
        }

        // Only the buffer for the values of instances.
        Assert.Equal([1], counts);
    }

    [Fact]
    public void ASpriteWhoseTextureGoesIsNotDrawnWheneverItIsEnabled()
    {
        SpriteRenderer sprite = AddSprite(Red(1));
        Assert.Equal("r", Shown());
        sprite.Sprite!.Texture.Destroy();
        Assert.Equal("b", Shown());

        // Enabling the renderer again sets it up anew, and this must cope with the missing texture
        // as well.
        sprite.Owner.SetActive(false);
        sprite.Owner.SetActive(true);
        Assert.Equal("b", Shown());
    }

    [Fact]
    public void ATextureThatIsTooLargeIsRefusedOnce()
    {
        AddSprite(Red(m_Stage.Device.MaxTextureSize + 1));
        m_Stage.RunFrame();
        // The frame inside Shown must then bring no message, which proves that the refusal isn't
        // repeated.
        Assert.Contains("red (Texture2D) is too large", Assert.Single(m_Stage.Messages));
        Assert.Equal("b", Shown());
    }

    private static Texture2D Red(int width) =>
        new(width, 1, TextureFormat.Rgba32, [.. Enumerable.Repeat<byte[]>([255, 0, 0, 255], width).SelectMany(t => t)]) { Name = "red" };

    private static SpriteRenderer AddSprite(Texture2D texture)
    {
        SpriteRenderer sprite = new SceneObject("sprite").AddComponent<SpriteRenderer>();
        sprite.Sprite = new Sprite(texture) { TexelsPerUnit = 1 };
        sprite.Transform.Position = new Vector3(0, 0, 5);
        return sprite;
    }

    private string Shown()
    {
        m_Stage.RunFrame();
        m_Stage.Device.EndFrame();
        Assert.Empty(m_Stage.Messages);
        return m_Stage.ColorAt(0.5f, 0.5f);
    }
}
