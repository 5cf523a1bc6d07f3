using System.Numerics;
using System.Text.Json;
using System.Text.Json.Serialization;
using Engine;
using Engine.Graphics;
using Engine.Skeletons;
using Skeleton.Gpu;

namespace Baker;

/// <summary>The four files of a baked skeleton: its asset, and the mesh, material and bytes which that names.</summary>
/// <param name="film">What is baked.</param>
/// <param name="rig">None for vertex animation.</param>
internal sealed class BakedFiles(Film film, Rig? rig)
{
    private static readonly JsonSerializerOptions s_Json = new() { DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingNull };

    public void Write(string folder, string name, string texture, float mixDuration)
    {
        // All are made before the first is written, so that a mistake leaves an earlier bake whole.
        (string Ending, byte[] Bytes)[] files =
        [
            (".bytes", BakedBytes.Of(film, rig)),
            (".mesh.json", ToJson(DescribeMesh())),
            (".material.json", ToJson(DescribeMaterial(texture))),
            (".json", ToJson(DescribeAsset(name, mixDuration))),
        ];
        foreach ((string ending, byte[] bytes) in files)
        {
            WholeFile.Write(Path.Combine(folder, name + ending), bytes);
        }
    }

    private static byte[] ToJson(object described)
    {
        try
        {
            return JsonSerializer.SerializeToUtf8Bytes(described, s_Json);
        }
        catch (ArgumentException)
        {
            // JSON has no infinity. A bone that moves no vertex gets this far.
            throw new BakeException("A bone's place, scale or length is too large.");
        }
    }

    private static float[] ToNumbers(Vector2 point) => [point.X, point.Y];

    private static float[] ToNumbers(Matrix3x2 m) => [m.M11, m.M12, 0, 0, m.M21, m.M22, 0, 0, 0, 0, 1, 0, m.M31, m.M32, 0, 1];

    private static string ToText(Color32 color) => $"#{color.R:x2}{color.G:x2}{color.B:x2}{color.A:x2}";

    private object DescribeAsset(string name, float mixDuration) => new
    {
        sharedMaterial = $"./{name}",
        sharedMesh = $"./{name}",
        animationDataAsset = $"./{name}.bytes",
        mixDuration,
        bonesData = film.Data.Bones.Select(
            bone => new { name = bone.Name, index = bone.Index, bindPose = ToNumbers(bone.World), length = bone.Length }),
    };

    // The keywords for colours and UVs are set at run time, by SkeletonGpuData.
    private object DescribeMaterial(string texture) => new
    {
        shader = "shaders/Skeleton",
        keywords = new[] { rig == null ? SkeletonShader.VertexAnim : SkeletonShader.BoneAnim, SkeletonShader.Blend },
        textures = new { _MainTex = texture },
    };

    private object DescribeMesh()
    {
        Frame first = film.Frames[0];
        List<int> triangles = [];
        int firstVertex = 0;
        foreach (TexturedAttachment attachment in film.Pieces.Select(piece => piece.Attachment))
        {
            triangles.AddRange(attachment.Triangles.ToArray().Select(vertex => firstVertex + vertex));
            firstVertex += attachment.VertexCount;
        }

        return new
        {
            positions = (rig?.Vertices.Select(vertex => vertex.Rest) ?? first.Positions).Select(point => new[] { point.X, point.Y, 0 }),
            colors = film.PieceOfVertices.Select(piece => ToText(first.Colors[piece])),
            texCoords = new[] { first.Uvs.Select(ToNumbers), film.PieceOfVertices.Select(piece => new float[] { piece, 0 }) },
            boneWeights = rig?.Vertices.Select(vertex => vertex.Weights.SelectMany(one => new[] { one.Bone, one.Weight })),
            triangles = new[] { triangles },

            // Around every frame, flipped or not.
            bounds = new
            {
                center = new[] { 0, (film.Least.Y + film.Most.Y) / 2, 0 },
                size = new[] { 2 * Math.Max(-film.Least.X, film.Most.X), film.Most.Y - film.Least.Y, 0 },
            },
        };
    }
}
