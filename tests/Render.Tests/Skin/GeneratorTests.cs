/*
 * Turns the skeleton of Puppet into meshes and compares vertices, colours and triangles with
 * values worked out by hand. Build sorts the active slots into submeshes with a RenderInstruction,
 * and Fill lets the generator write that instruction into the mesh. The cloth takes vertices 0 to
 * 3, the flag 4 to 7 and the glow 8 to 11, as the ghost's bone is inactive. Pose, generator,
 * instruction and mesh are shared by the builds within a test, while xUnit makes new ones for each
 * test case.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Graphics;
using Engine.Skeletons;
using Skeleton.Gpu;

namespace Render.Tests.Skin;

public sealed class GeneratorTests
{
    private readonly SkeletonPose m_Puppet = new(Puppet.Create());
    private readonly SkinedMeshGenerator m_Generator = new();
    private readonly RenderInstruction m_Instruction = new();
    private readonly Mesh m_Mesh = new();

    [Fact]
    public void VerticesCarryTheirPlacesAndTheirHeaviestBones()
    {
        m_Generator.settings = m_Generator.settings with { zSpacing = 0.5f, addNormals = true, calculateTangents = true };
        Build();

        BoneWeight[] weights = Stream<BoneWeight>(MeshStream.BoneWeights);
        // The cloth's first weights are 15, 20, 16, 25 and 24 of 100. The four heaviest stay, in
        // falling order, and b1 with 0.15 is dropped; the rest is not scaled up and sums to 0.85.
        Assert.Equal(new BoneWeight { Weights = new(0.25f, 0.24f, 0.2f, 0.16f), Bone0 = 4, Bone1 = 5, Bone2 = 2, Bone3 = 3 }, weights[0]);
        // Three bones fit, so they keep the order of the text, though the heaviest comes last: 1,
        // 1 and 2 of 4.
        Assert.Equal(new BoneWeight { Weights = new(0.25f, 0.25f, 0.5f, 0), Bone0 = 4, Bone1 = 7, Bone2 = 6 }, weights[3]);
        Assert.All(weights[4..8], weight => Assert.Equal(new BoneWeight { Weights = Vector4.UnitX, Bone0 = 7 }, weight));
        Assert.All(weights[8..], weight => Assert.Equal(new BoneWeight { Weights = Vector4.UnitX, Bone0 = 8 }, weight));

        Vector3[] positions = Stream<Vector3>(MeshStream.Position);
        // The lamp is at 2 pixels and the region reaches 5 to each side, so x runs from -3 to 7
        // pixels, at 10 to the unit. Z is the slot's index times the spacing, 3 * 0.5 = 1.5; the
        // hidden ghost counts in the index.
        Assert.Equal([new(-3, -5, 15), new(7, -5, 15), new(-3, 5, 15), new(7, 5, 15)], positions[8..].Select(p => Vector3.Round(p * 10)));
        Assert.Equal([new(0.25f, 0.25f), new(0.75f, 0.25f), new(0.25f, 0.75f), new(0.75f, 0.75f)], m_Generator.GetUVBuffer()[8..]);
        Assert.Equal([8, 10, 9, 10, 11, 9], m_Mesh.GetTriangles(1).ToArray());
        // The depth doesn't follow the positions, whose z from 0 to 1.5 would give 0.75.
        Assert.Equal(Bounds.Around(positions).Extents with { Z = 1 }, m_Mesh.Bounds.Extents);
        Assert.All(Stream<Vector3>(MeshStream.Normal), normal => Assert.Equal(-Vector3.UnitZ, normal));
        Assert.Equal(new Vector4(1, 0, 0, -1), Stream<Vector4>(MeshStream.Tangent)[8]);
    }

    /// <summary>
    /// The glow's colour is 255, 128, 0 with alpha 128. Premultiplied, that is 255 * 128 / 255 =
    /// 128 and 128 * 128 / 255 = 64, and alpha becomes 0 unless both tint settings are on. Without
    /// premultiplying everything stays.
    /// </summary>
    [Theory]
    [InlineData(true, false, true, 128, 64, 0)]
    [InlineData(true, true, false, 128, 64, 0)]
    [InlineData(true, true, true, 128, 64, 128)]
    [InlineData(false, true, false, 255, 128, 128)]
    public void AnAdditiveSlotLosesItsAlphaWhenPremultiplied(bool pma, bool tintBlack, bool canvasGroup, byte red, byte green, byte alpha)
    {
        m_Generator.settings = new() { pmaVertexColors = pma, tintBlack = tintBlack, canvasGroupTintBlack = canvasGroup };
        Build();

        Assert.Equal(new Color32(red, green, 0, alpha), m_Generator.GetColorBuffer()[8]);
        Assert.Equal(tintBlack, m_Mesh.HasAll(MeshStream.TexCoord1));
        if (tintBlack)
        {
            float share = pma ? 128 / 255f : 1;
            Assert.Equal(new Vector2(share, 0), Stream<Vector2>(MeshStream.TexCoord1)[4]);
            Assert.Equal((share, pma ? 0 : 1), (Stream<Vector2>(MeshStream.TexCoord2)[4].Y, Stream<Vector2>(MeshStream.TexCoord2)[8].Y));
        }
    }

    /// <summary>
    /// An inactive root takes only the cloth away, since the arm and the lamp have their own flags.
    /// The mesh keeps its 12 vertices with the last four at zero; only when no slot is left do the
    /// submeshes go.
    /// </summary>
    [Fact]
    public void SmallerBuildsKeepTheVertexCountDownToAnEmptyMesh()
    {
        m_Generator.settings = m_Generator.settings with { tintBlack = true, calculateTangents = true };
        Build();
        m_Puppet.FindBone("root")!.IsActive = false;
        Build();

        Assert.Equal(12, m_Mesh.VertexCount);
        Assert.Equal(new Vector3[4], Stream<Vector3>(MeshStream.Position)[8..]);
        Assert.Equal((6, 6), (m_Mesh.GetTriangles(0).Length, m_Mesh.GetTriangles(1).Length));

        m_Puppet.FindBone("arm")!.IsActive = m_Puppet.FindBone("lamp")!.IsActive = false;
        Build();
        Assert.Equal((0, default), (m_Mesh.SubMeshCount, m_Mesh.Bounds));
    }

    /// <summary>
    /// All four slots count with 4 vertices each, 16 together and 24 indices, although the ghost
    /// writes none. Its six indices stay 0 at the end, triangles without an area.
    /// </summary>
    [Fact]
    public void ItsOwnInstructionCountsInactiveSlotsAndLeavesTheirShareUnwritten()
    {
        SkinedMeshGenerator.GenerateSingleSubmeshInstruction(m_Instruction, m_Puppet, null);
        Fill();

        SubmeshInstruction submesh = Assert.Single(m_Instruction.Submeshes);
        Assert.Equal(("b", 16, 4, true), (submesh.Material!.Name, m_Instruction.RawVertexCount, submesh.EndSlot, submesh.HasAdditiveSlot));
        Assert.Equal([8, 10, 9, 10, 11, 9, 0, 0, 0, 0, 0, 0], m_Mesh.GetTriangles(0)[12..].ToArray());
    }

    /// <summary>
    /// Reads the raw bytes as T, so T must have exactly the layout of the stream's elements. The
    /// result is a copy that later builds don't change.
    /// </summary>
    private T[] Stream<T>(MeshStream stream) where T : struct => MemoryMarshal.Cast<byte, T>(m_Mesh.GetStream(stream)).ToArray();

    private void Build()
    {
        m_Instruction.Build(m_Puppet, [], [], immutableTriangles: false);
        Fill();
    }

    /// <summary>
    /// Kept apart from Build for the test that makes its instruction itself. The vertices are sized
    /// and written before the triangles that refer to them.
    /// </summary>
    private void Fill()
    {
        m_Generator.Begin();
        m_Generator.BuildMeshWithArrays(m_Instruction);
        m_Generator.FillVertexData(m_Mesh);
        m_Generator.FillTriangles(m_Mesh);
        m_Generator.FillLateVertexData(m_Mesh);
    }
}
