using System.Numerics;
using Engine;
using Engine.Graphics;
using Engine.Rendering;
using Render.Pipeline;

namespace Benchmarks.Render;

/// <summary>
/// A world of 2,000 renderers in 50 materials, a tenth of them opaque, before 5 cameras: two stacks that share the screen.
/// </summary>
internal sealed class Crowd : IDisposable
{
    private const int Renderers = 2000;
    private const int Materials = 50;

    private readonly GameLoop m_Loop = new();
    private readonly Camera[] m_Bases;

    public Crowd(GraphicsDevice? device)
    {
        AppFacts.ScreenSize = new Vector2(540, 960);
        GraphicsSettings.PipelineAsset = Resources.Load<Simple2DRPAsset>(nameof(Simple2DRPAsset));
        m_Loop.World.Rendering.Device = device;
        m_Bases = [AddStack("left", 0, overlays: 1), AddStack("right", 0.5f, overlays: 2)];
        Populate();
        for (int i = 0; i < 10; i++)
        {
            RunFrame();
        }
    }

    public void RunFrame() => m_Loop.RunFrame(1 / 60f);

    /// <summary>Runs a frame whose cameras draw into a size that differs from the last frame's.</summary>
    public void RunResizedFrame(int number)
    {
        float height = 0.5f + (number % 480 / 960f);
        foreach (Camera camera in m_Bases)
        {
            camera.Viewport = camera.Viewport with { Height = height };
        }

        RunFrame();
    }

    public void Dispose()
    {
        m_Loop.Dispose();
        GraphicsSettings.PipelineAsset = null;
    }

    private static Camera AddStack(string name, float x, int overlays)
    {
        Camera camera = AddCamera(name, x, CameraRenderType.Base);
        for (int i = 0; i < overlays; i++)
        {
            camera.GetSimple2DCameraAdditionalData()!.cameraStack!.Add(AddCamera($"{name} {i}", x, CameraRenderType.Overlay));
        }

        return camera;
    }

    private static Camera AddCamera(string name, float x, CameraRenderType type)
    {
        var owner = new SceneObject(name, typeof(Camera), typeof(Simple2DCameraAdditionalData));
        owner.Transform.Position = new Vector3(0, 0, -10);
        owner.GetComponent<Simple2DCameraAdditionalData>()!.renderType = type;
        Camera camera = owner.GetComponent<Camera>()!;
        camera.Viewport = new Rect(x, 0, 0.5f, 1);
        return camera;
    }

    private static void Populate()
    {
        var random = new Random(1);
        Shader sprites = Resources.Load<Shader>("shaders/Sprite")!;
        Shader meshes = Resources.Load<Shader>("shaders/Opaque")!;
        Material[] materials = [.. Enumerable.Range(0, Materials).Select(i => new Material(i % 10 == 0 ? meshes : sprites))];
        var sprite = new Sprite(new Texture2D(1, 1, TextureFormat.Rgba32, [255, 255, 255, 255])) { TexelsPerUnit = 20 };
        var mesh = new Mesh { SubMeshCount = 1 };
        mesh.SetPositions([default, Vector3.UnitX / 20, Vector3.UnitY / 20]);
        mesh.SetTriangles(0, [0, 1, 2]);
        mesh.RecalculateBounds();
        for (int i = 0; i < Renderers; i++)
        {
            // Whole groups share a depth, as the rows of a 2D scene do.
            int material = i * Materials / Renderers;
            var owner = new SceneObject("thing");
            owner.Transform.Position = new Vector3((random.NextSingle() - 0.5f) * 4, (random.NextSingle() - 0.5f) * 9, -material * 0.01f);
            Renderer renderer = material % 10 == 0 ? owner.AddComponent<MeshRenderer>() : owner.AddComponent<SpriteRenderer>();
            renderer.SharedMaterial = materials[material];
            if (renderer is SpriteRenderer drawn)
            {
                drawn.Sprite = sprite;
            }
            else
            {
                owner.GetComponent<MeshFilter>()!.SharedMesh = mesh;
            }
        }
    }
}
