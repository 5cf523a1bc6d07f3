using Engine;
using Engine.Assets;
using Engine.Graphics;
using Skeleton.Gpu;

namespace Render.Tests.Instancing;

/// <summary>Baked bytes written without the baker, so that it and the parser can't share a mistake.</summary>
internal static class HandBaked
{
    public const string Animations = """
        05000000
        04 77616C6B 00000000 1F000000 1E000000 04000000
            00000000 01 61 00000000 00000000 00
            0000803E 01 62 07000000 0000C03F 01 03 E781AB
            3333733F 01 63 00000000 00000000 00
            0000803F 01 64 00000000 00000000 00
        03 686974 1F000000 06000000 0A000000 01000000
            0000803E 01 78 00000000 00000000 00
        05 7374696C6C 25000000 01000000 1E000000 FFFFFFFF
        05 656D707479 26000000 00000000 00000000 00000000
        04 62757A7A 26000000 02000000 10000000 01000000
            0AD7233C 01 7A 00000000 00000000 00
        """;

    public const string Poses = " 02000000 01000000 10000000 003C004000420044 0045004600470048 ";

    public const string Attack = """
         02 02000000
            00000040 00000000 0000A040 00000000 00004040 0000C040
            0000803F 00000040 00004040 00008040 0000A040 0000C040
        """;

    public const string Colors = " 01 03000000 02000000 10000000 FCFDFFFFFFFFFFFF 1111222233334444 ";

    public const string Uvs = " 01 01000000 01000000 08000000 0038003400000000 ";

    /// <summary>
    /// "walk": 31 frames in a second, with events a to d at 0, 0.25, 0.95 and 1. "hit": 6 frames from 31 in half a second,
    /// with x at 0.25. "still": frame 37. "empty": no frames. "buzz": a sixteenth of a second, with z at 0.01.
    /// </summary>
    public const string Whole = Animations + Poses + Attack + Colors + Uvs;

    public static byte[] Bytes(string hex) => Convert.FromHexString(string.Concat(hex.Where(char.IsAsciiHexDigit)));

    public static SkeletonGpuDataAsset Asset(string hex = Whole) => new()
    {
        Name = "hand",
        animationDataAsset = new ByteAsset(Bytes(hex)),
        sharedMesh = new Mesh { Name = "shape" },
        sharedMaterial = new Material(Resources.Load<Shader>("shaders/Skeleton")!) { Name = "skin", IsInstanced = false },
    };

    /// <summary>A skeleton in the world that loops an animation.</summary>
    public static SkeletonGpu Show(this SkeletonGpuDataAsset? asset, string animation = "walk", bool isBatched = false)
    {
        SkeletonGpu skeleton = new SceneObject("model").AddComponent<SkeletonGpu>();
        skeleton.dataAsset = asset;
        skeleton.renderingMode = isBatched ? SkeletonGpu.RenderingMode.BatchInstancing : SkeletonGpu.RenderingMode.Instancing;
        skeleton.loop = true;
        skeleton.animationName = animation;
        return skeleton;
    }

    public static void Finish(this GameLoop loop, Task task)
    {
        loop.RunUntil(() => task.IsCompleted);
        task.GetAwaiter().GetResult();
    }
}
