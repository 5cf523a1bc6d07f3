/*
 * Sends draws through the pipeline to the device and checks the pixels, counters and messages that
 * come back. Each test owns its PipelineStage, adds a camera and squares or sprites, runs a frame
 * and reads the result by ColorAt or ReadPixels. The camera sees 4 units across and 2 up around
 * the origin, so x = -2 lies at 0 and x = 2 at 1 in ColorAt. Several tests derive their shader
 * from Tinted by replacing two of its lines, so those lines must keep their exact wording.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Engine;
using Engine.Graphics;
using Engine.Rendering;
using Render.Pipeline;

namespace Render.Tests.Drawing;

/// <summary>What reaches the device: values for each instance, textures, keywords, faults.</summary>
public sealed class DeviceDrawingTests
{
    /// <summary>Coloured by a value of each instance, or green with the keyword.</summary>
    private const string Tinted = """
        #pragma keywords _GREEN
        #pragma pass SRPDefaultUnlit
        #ifdef VERTEX
        uniform mat4 engine_ViewProjection;
        in vec3 Position;
        in mat4 ObjectToWorld;
        in vec4 Tint;
        out vec4 tint;
        void main()
        {
            tint = Tint;
            gl_Position = engine_ViewProjection * ObjectToWorld * vec4(Position, 1.0);
        }
        #endif
        #ifdef FRAGMENT
        in vec4 tint;
        out vec4 color;
        void main()
        {
        #ifdef _GREEN
            color = vec4(0.0, 1.0, 0.0, 1.0);
        #else
            color = tint;
        #endif
        }
        #endif
        """;

    /// <summary>
    /// Names both a single vector and an array with a value for each instance, since the shader
    /// takes Tint as a vertex input.
    /// </summary>
    private static readonly int s_Tint = ShaderProperty.ToId("Tint");

    [Fact]
    public void AUniformsInitialValueHoldsOnlyWhereNoneIsGiven()
    {
        using var stage = new PipelineStage(hasWindow: true);
        stage.AddCamera("main");
        // The colour becomes (Red, 0, 1). With the initial Red of 1 that is red and blue; the
        // material that sets Red to 0 leaves blue. Rest covers initial values of arrays, which no
        // material sets.
        string text = Tinted.Replace("in vec4 Tint;", "uniform float Red = 1.0; uniform float Rest[2] = float[](0.0, 1.0);")
            .Replace("tint = Tint;", "tint = vec4(Red, Rest[0], Rest[1], 1.0);");
        var shader = Shader.FromGlsl("initial", text);
        var given = new Material(shader);
        given.SetFloat(ShaderProperty.ToId("Red"), 0);
        stage.AddSquare(default, new Rect(-2, -1, 2, 2), 2, material: given);
        stage.AddSquare(default, new Rect(0, -1, 2, 2), 5, material: new Material(shader));

        stage.RunFrame();

        Assert.Equal(("b", "rb"), (stage.ColorAt(0.25f, 0.5f), stage.ColorAt(0.75f, 0.5f)));
    }

    [Fact]
    public void ASpriteOutlivesNewPropertiesAndItsOwnMaterialAssignedBack()
    {
        using var stage = new PipelineStage(hasWindow: true);
        stage.AddCamera("main");
        SpriteRenderer sprite = new SceneObject("sprite").AddComponent<SpriteRenderer>();
        sprite.Sprite = new Sprite(new Texture2D(1, 1, TextureFormat.Rgba32, [255, 255, 0, 255])) { TexelsPerUnit = 1 };
        sprite.Transform.Position = new Vector3(0, 0, 5);
        var values = new PropertyBlock();
        // The texture is yellow, (1, 1, 0). Multiplied by (0, 1, 1) it leaves green, and without
        // the property it is yellow again, which reads as rg.
        values.SetColor(ShaderProperty.ToId("SpriteColor"), new Color(0, 1, 1));
        sprite.SetProperties(values);
        stage.RunFrame();
        Assert.Equal("g", stage.ColorAt(0.5f, 0.5f));

        sprite.SetProperties(new PropertyBlock());
        // Read for its effect: the renderer gets its own copy of the material, which
        // SharedMaterial then returns. Assigning that copy back must not destroy it as the one
        // being replaced.
        _ = sprite.OwnMaterials;
        Material? own = sprite.SharedMaterial;
        sprite.SharedMaterial = own;
        stage.RunFrame();
        Assert.Equal("rg", stage.ColorAt(0.5f, 0.5f));
    }

    [Fact]
    public void OneShaderServesSingleAndInstancedDraws()
    {
        using var stage = new PipelineStage(hasWindow: true);
        stage.AddCamera("main");
        var material = new Material(Shader.FromGlsl("tinted", Tinted));
        var values = new PropertyBlock();
        values.SetVector(s_Tint, new Vector4(0, 1, 0, 1));
        // The mesh spans x -0.5 to 0. Moved to -1.5 it fills -2 to -1.5, and the instances at 0
        // and 1 fill -0.5 to 0 and 0.5 to 1. The colours are read inside these strips, and once in
        // the gap at 0.2.
        MeshRenderer left = stage.AddSquare(default, new Rect(-0.5f, -1, 0.5f, 2), 5, material: material);
        left.Transform.Position = new Vector3(-1.5f, 0, 5);
        left.SetProperties(values);

        // The submitter goes on with its arrays at once.
        Vector4[] tints = [new(1, 0, 0, 1), new(0, 0, 1, 1)];
        Matrix4x4[] places = [Matrix4x4.CreateTranslation(0, 0, 5), Matrix4x4.CreateTranslation(1, 0, 5)];
        values.SetVectorArray(s_Tint, tints);
        // The bounds are far larger than the view, so the draw can't be culled and the test
        // depends on the values alone.
        var settings = new InstancedDrawSettings(material) { WorldBounds = new Bounds(default, new Vector3(1000)), Properties = values };
        stage.Rendering.DrawInstanced(settings, left.GetComponent<MeshFilter>()!.SharedMesh!, 0, places);
        // Both the block and the matrices are emptied before the frame runs. The draw must have
        // taken its own copies, and the left square must keep the green that it got from the same
        // block.
        values.Clear();
        Array.Clear(places);

        stage.RunFrame();

        Assert.Equal("g", stage.ColorAt(0.05f, 0.5f));
        Assert.Equal(".", stage.ColorAt(0.2f, 0.5f));
        Assert.Equal("r", stage.ColorAt(0.4f, 0.5f));
        Assert.Equal("b", stage.ColorAt(0.65f, 0.5f));

        // It was for one frame.
        stage.RunFrame();
        Assert.Equal(("g", "."), (stage.ColorAt(0.05f, 0.5f), stage.ColorAt(0.4f, 0.5f)));
    }

    [Fact]
    public void KeywordsChooseTheProgramOfEachMaterial()
    {
        using var stage = new PipelineStage(hasWindow: true);
        stage.AddCamera("main");
        var shader = Shader.FromGlsl("tinted", Tinted);
        var plain = new Material(shader);
        plain.SetVector(s_Tint, new Vector4(1, 0, 0, 1));
        // Copies the red Tint along with the shader. Once the keyword is off again, this material
        // shows that red.
        var green = new Material(plain);
        green.EnableKeyword("_GREEN");
        stage.AddSquare(default, new Rect(-2, -1, 2, 2), 5, material: plain);
        stage.AddSquare(default, new Rect(0, -1, 2, 2), 5, material: green);

        stage.RunFrame();
        Assert.Equal(("r", "g"), (stage.ColorAt(0.25f, 0.5f), stage.ColorAt(0.75f, 0.5f)));

        green.DisableKeyword("_GREEN");
        stage.RunFrame();
        Assert.Equal(("r", "r"), (stage.ColorAt(0.25f, 0.5f), stage.ColorAt(0.75f, 0.5f)));
    }

    [Fact]
    public void VertexShadersReadExactFloatsFromTextures()
    {
        using var stage = new PipelineStage(hasWindow: true);
        stage.AddCamera("main");
        const string Moved = """
            #pragma pass SRPDefaultUnlit
            #ifdef VERTEX
            uniform mat4 engine_ViewProjection;
            uniform sampler2D _AnimTex;
            in vec3 Position;
            in mat4 ObjectToWorld;
            in float FrameIndex;
            void main()
            {
                vec3 offset = texelFetch(_AnimTex, ivec2(int(FrameIndex), 1), 0).xyz;
                gl_Position = engine_ViewProjection * ObjectToWorld * vec4(Position + offset, 1.0);
            }
            #endif
            #ifdef FRAGMENT
            out vec4 color;
            void main() { color = vec4(1.0); }
            #endif
            """;
        Half zero = default, one = (Half)1.5f;
        // Four halves make a texel, so the 1.5 at index 12 is the x of the fourth texel, at column
        // 1 of row 1. The shader reads row 1: column 0 gives no offset, column 1 moves the square
        // by 1.5.
        ReadOnlySpan<Half> texels = [zero, zero, zero, zero, zero, zero, zero, zero, zero, zero, zero, zero, one, zero, zero, zero];
        var material = new Material(Shader.FromGlsl("moved", Moved));
        material.SetTexture(ShaderProperty.ToId("_AnimTex"), new Texture2D(2, 2, TextureFormat.RgbaHalf, MemoryMarshal.AsBytes(texels)));
        MeshRenderer square = stage.AddSquare(default, new Rect(-2, -1, 1, 2), 5, material: material);
        var frame = new PropertyBlock();

        frame.SetFloat(ShaderProperty.ToId("FrameIndex"), 0);
        square.SetProperties(frame);
        stage.RunFrame();
        Assert.Equal(("rgb", "."), (stage.ColorAt(0.1f, 0.5f), stage.ColorAt(0.5f, 0.5f)));

        // The shader cuts 1.9 down to column 1. The square then goes from -2..-1 to -0.5..0.5,
        // which covers the middle of the screen. A value rounded on its way would ask for column
        // 2, which doesn't exist.
        frame.SetFloat(ShaderProperty.ToId("FrameIndex"), 1.9f);
        square.SetProperties(frame);
        stage.RunFrame();
        Assert.Equal((".", "rgb"), (stage.ColorAt(0.1f, 0.5f), stage.ColorAt(0.5f, 0.5f)));
    }

    [Fact]
    public void TexturesKeepTheirPlacesWhileOthersAreUploaded()
    {
        using var stage = new PipelineStage(hasWindow: true);
        stage.AddCamera("main");
        const string Mixed = """
            #pragma pass SRPDefaultUnlit
            #ifdef VERTEX
            uniform mat4 engine_ViewProjection;
            in vec3 Position;
            in mat4 ObjectToWorld;
            void main() { gl_Position = engine_ViewProjection * ObjectToWorld * vec4(Position, 1.0); }
            #endif
            #ifdef FRAGMENT
            uniform sampler2D _First;
            uniform sampler2D _Second;
            out vec4 color;
            void main() { color = vec4(texture(_First, vec2(0.5)).r, 0.0, texture(_Second, vec2(0.5)).b, 1.0); }
            #endif
            """;
        // Both textures reach the device for the first time in the same draw. If uploading the
        // second took the place where the first is bound, red or blue would be missing from the
        // sum.
        var material = new Material(Shader.FromGlsl("mixed", Mixed));
        material.SetTexture(ShaderProperty.ToId("_First"), new Texture2D(1, 1, TextureFormat.Rgba32, [255, 0, 0, 255]));
        material.SetTexture(ShaderProperty.ToId("_Second"), new Texture2D(1, 1, TextureFormat.Rgba32, [0, 0, 255, 255]));
        stage.AddSquare(default, new Rect(-2, -1, 4, 2), 5, material: material);

        stage.RunFrame();

        Assert.Equal("rb", stage.ColorAt(0.5f, 0.5f));
    }

    [Fact]
    public void SpritesOfOneTextureGoTogetherAndStandUpright()
    {
        using var stage = new PipelineStage(hasWindow: true);
        stage.AddCamera("main");
        // Red below, blue above.
        var texture = new Texture2D(1, 2, TextureFormat.Rgba32, [255, 0, 0, 255, 0, 0, 255, 255]) { FilterMode = FilterMode.Point };
        for (int i = 0; i < 4; i++)
        {
            SpriteRenderer sprite = new SceneObject("sprite").AddComponent<SpriteRenderer>();
            // With the pivot on the left edge, a sprite reaches one unit to the right of its
            // position. The four stand side by side from -2 to 2 and, two texels high, fill the
            // view.
            sprite.Sprite = new Sprite(texture) { TexelsPerUnit = 1, Pivot = new Vector2(0, 0.5f) };
            sprite.Transform.Position = new Vector3(i - 2, 0, 5);
            // The last sprite is tinted black, so the sprites share a draw although their colours
            // differ.
            sprite.Color = i == 3 ? new Color(0, 0, 0) : Color.White;
        }

        stage.RunFrame();
        // The counter runs on over frames, so the draws of the second frame are the difference.
        long draws = stage.Device.Counters.Draws;
        stage.RunFrame();

        Assert.Equal(1, stage.Device.Counters.Draws - draws);
        Assert.Equal(("r", "b", "."), (stage.ColorAt(0.5f, 0.25f), stage.ColorAt(0.5f, 0.75f), stage.ColorAt(0.9f, 0.25f)));
    }

    [Fact]
    public void DataReachesTheShaderAsItIs()
    {
        using var stage = new PipelineStage(hasWindow: true);
        stage.AddCamera("main");
        // The point (0.6, 0.4) lies in the second texel of the first row, which holds 200, 101,
        // 50. The shader asks for level 1: had the texture been given a smaller level of averages,
        // red would come out as 200 / 4 = 50.
        string text = Tinted.Replace("in vec4 Tint;", "uniform sampler2D _MainTex;")
            .Replace("tint = Tint;", "tint = textureLod(_MainTex, vec2(0.6, 0.4), 1.0);");
        byte[] texels = [.. new byte[4], 200, 101, 50, 3, .. new byte[8]];
        var texture = new Texture2D(2, 2, TextureFormat.RgbaByte, texels) { FilterMode = FilterMode.Point };
        stage.AddSquare(default, new Rect(-2, -1, 4, 2), 5, material: new Material(Shader.FromGlsl("data", text)) { Texture = texture });

        stage.RunFrame();

        // The bytes must match exactly, so a colour conversion or a multiplication by the small
        // alpha of 3 would show.
        Assert.Equal([200, 101, 50], stage.Device.ReadPixels()[..3]);
    }

    [Fact]
    public void DepthThatNothingWasDrawnIntoIsTheFarthest()
    {
        using var stage = new PipelineStage(hasWindow: true);
        stage.AddCamera("main");
        string text = Tinted.Replace("in vec4 Tint;", "uniform sampler2D _MainTex;")
            .Replace("tint = Tint;", "tint = texture(_MainTex, vec2(0.5));");
        // Has depth and no colour, and no camera draws into it. Reading it must give 1, the far
        // end of the depth range, which arrives as 255 in red.
        var depth = new RenderTexture(new RenderTextureDescriptor(4, 4) { ColorFormat = null, DepthFormat = DepthFormat.Depth24Stencil8 });
        stage.AddSquare(default, new Rect(-2, -1, 4, 2), 5, material: new Material(Shader.FromGlsl("depth", text)) { Texture = depth });

        stage.RunFrame();

        Assert.Equal(255, stage.Device.ReadPixels()[0]);
    }

    [Fact]
    public void ShrunkenPictureIsTheMeanOfWhatItHolds()
    {
        using var stage = new PipelineStage(hasWindow: true);
        stage.AddCamera("main");
        // One white column in four, of which single samples would catch some.
        byte[] texels = [.. Enumerable.Range(0, 64 * 64 * 4).Select(i => i % 4 == 3 || i % 16 < 4 ? (byte)255 : (byte)0)];
        SpriteRenderer sprite = new SceneObject("sprite").AddComponent<SpriteRenderer>();
        // At 128 texels to the unit the 64 texels shrink to half a unit, an eighth of the screen's
        // width.
        sprite.Sprite = new Sprite(new Texture2D(64, 64, TextureFormat.Rgba32, texels)) { TexelsPerUnit = 128 };
        sprite.Transform.Position = new Vector3(0, 0, 5);

        stage.RunFrame();

        byte[] pixels = stage.Device.ReadPixels();
        int middle = ((PipelineStage.Height / 2 * PipelineStage.Width) + (PipelineStage.Width / 2)) * 4;
        // The mean of one white column in four is 255 / 4, about 64, and 8 either way is allowed.
        // Two neighbouring pixels are read because a lucky single sample could satisfy one of
        // them.
        Assert.InRange(pixels[middle], 56, 72);
        Assert.InRange(pixels[middle + 4], 56, 72);
    }

    [Fact]
    public void BonesMoveTheVerticesThatTheyWeigh()
    {
        using var stage = new PipelineStage(hasWindow: true);
        stage.AddCamera("main");
        const string Skinned = """
            #pragma pass SRPDefaultUnlit
            #ifdef VERTEX
            uniform mat4 engine_ViewProjection;
            uniform vec4 _BoneToWorld[4];
            in vec3 Position;
            in mat4 ObjectToWorld;
            in vec4 BoneWeights;
            in vec4 BoneIndices;
            void main()
            {
                vec3 moved = Position;
                for (int i = 0; i < 4; i++)
                    moved.xy += BoneWeights[i] * _BoneToWorld[int(BoneIndices[i])].xy;
                gl_Position = engine_ViewProjection * ObjectToWorld * vec4(moved, 1.0);
            }
            #endif
            #ifdef FRAGMENT
            out vec4 color;
            void main() { color = vec4(1.0); }
            #endif
            """;
        var material = new Material(Shader.FromGlsl("skinned", Skinned));
        MeshRenderer square = stage.AddSquare(default, new Rect(-2, -1, 1, 2), 5, material: material);
        // Bone 3 moves by 2 and bone 1 by 4, so the shift is 0.5 * 2 + 0.25 * 4 = 2 and the square
        // lands on 0..1. With the two bones swapped it would be 2.5, and the place at 0.6 would
        // stay empty.
        BoneWeight bones = new() { Weights = new Vector4(0.5f, 0.25f, 0, 0), Bone0 = 3, Bone1 = 1 };
        square.GetComponent<MeshFilter>()!.SharedMesh!.SetBoneWeights([bones, bones, bones, bones]);

        // The renderer's own copy of the material takes them: the shared one stays as it is.
        square.OwnMaterials[0]!.SetVectorArray(ShaderProperty.ToId("_BoneToWorld"), [default, new(4, 0, 0, 0), default, new(2, 0, 0, 0)]);
        stage.RunFrame();

        Assert.Equal((".", "rgb", "."), (stage.ColorAt(0.2f, 0.5f), stage.ColorAt(0.6f, 0.5f), stage.ColorAt(0.8f, 0.5f)));
    }

    [Theory]
    [InlineData("void main() { gl_Position = nothing; }", "[Shader] broken doesn't compile: 0:2(")]
    [InlineData("uniform int mode;\nvoid main()\n{\n#ifdef VERTEX\ngl_Position = vec4(mode);\n#endif\n}",
        "[Shader] broken, pass SRPDefaultUnlit, can't be used: property mode")]
    public void FaultyShaderIsReportedOnceAndDrawsNothing(string code, string message)
    {
        using var stage = new PipelineStage(hasWindow: true);
        stage.AddCamera("main");
        var material = new Material(Shader.FromGlsl("broken", $"#pragma pass SRPDefaultUnlit\n{code}\n"));
        // Stands in front of the green square and overlaps it from x 0 to 1. Green at 0.55, which
        // is x = 0.2, proves that the broken draw left neither colour nor depth behind.
        stage.AddSquare(default, new Rect(-2, -1, 3, 2), 5, material: material);
        stage.AddSquare(new Color32(0, 255, 0), new Rect(0, -1, 2, 2), 6);

        stage.RunFrame();
        Assert.StartsWith(message, stage.Messages[0]);
        stage.RunFrame();
        Assert.Empty(stage.Messages);
        Assert.Equal((".", "g"), (stage.ColorAt(0.25f, 0.5f), stage.ColorAt(0.55f, 0.5f)));
    }

    [Fact]
    public void TargetThatTheDeviceRefusesLeavesTheScreenAlone()
    {
        using var stage = new PipelineStage(hasWindow: true);
        Camera main = stage.AddCamera("main");
        main.BackgroundColor = new Color(0, 1, 0);
        stage.RunFrame();
        // Counted after a good frame, so that objects left over from the refused target would
        // raise the number at the end.
        int objects = stage.Device.Counters.LiveObjects;
        main.BackgroundColor = new Color(1, 0, 0);
        main.TargetTexture = new RenderTexture(new RenderTextureDescriptor(8, 8) { ColorFormat = null });

        // Unlike a faulty shader, a refused target is reported again in each frame, once per
        // frame.
        for (int i = 0; i < 3; i++)
        {
            stage.RunFrame();
            Assert.Contains("Nothing can be drawn into", Assert.Single(stage.Messages));
        }

        // The green of the first frame must survive. Red would mean that the camera cleared the
        // screen in place of its target.
        Assert.Equal("g", stage.ColorAt(0.5f, 0.5f));
        Assert.Equal(objects, stage.Device.Counters.LiveObjects);
    }

    [Fact]
    public void ResizingLeavesNothingOnTheDevice()
    {
        using var stage = new PipelineStage(hasWindow: true);
        Camera main = stage.AddCamera("main");
        main.GetSimple2DCameraAdditionalData()!.cameraStack!.Add(stage.AddCamera("overlay", CameraRenderType.Overlay));
        stage.AddSquare(default, new Rect(-2, -1, 4, 2), 5);
        var counts = new List<int>();
        for (int i = 0; i < 40; i++)
        {
            // The width grows from 1/40 to the full screen, so any target sized to the viewport
            // has to be replaced again and again.
            main.Viewport = new Rect(0, 0, (i + 1) / 40f, 1);
            stage.RunFrame();
            stage.Device.EndFrame();
            counts.Add(stage.Device.Counters.LiveObjects);
        }

        // The first frames may still build up objects. From the eleventh on, the count has to end
        // where it was, so replaced targets must have been released.
        Assert.Equal(counts[10], counts[^1]);
    }
}
