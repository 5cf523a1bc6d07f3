using System.Numerics;
using Engine;
using Engine.Graphics;
using Engine.Skeletons;

namespace Skeleton.Gpu;

/// <summary>
/// A skeleton whose bones the processor animates and whose vertices the shader moves. The mesh, with its colours and
/// bounds, is built only when what is drawn changes; every other frame sends just the bones.
/// </summary>
public class SkeletonAnimationGPUSkin : SkeletonAnimation
{
    // Below this, the shader can't tell where a vertex lies in its bone.
    private const float FlatArea = 1e-6f;

    private static readonly int s_WorldToBone = ShaderProperty.ToId("_WorldToBone");
    private static readonly int s_BoneToWorld = ShaderProperty.ToId("_BoneToWorld");

    private readonly SkinedMeshGenerator skinedMeshGenerator = new();
    private SmartMesh? smartMesh;
    private readonly List<Material?> submeshMaterials = new(1);
    private Vector4[] boneToWorld = [];

    // Despite its name, not an inverse: the bones' world transforms at the time the mesh was built.
    private Vector4[] worldToBone = [];
    private Func<int, int, bool>? m_ReportOverflow;
    private SkeletonPose? m_ReportedSkeleton;

    public override void LateUpdateMesh()
    {
        if (!FillInstruction())
        {
            return;
        }

        smartMesh ??= new SmartMesh();
        if (!CurrentInstruction.HasSameGeometry(smartMesh.BuiltFrom) || HasFlatBoneUnfolded(Skeleton.Bones))
        {
            BuildMesh(smartMesh.Mesh);
            MeshFilter?.SharedMesh = smartMesh.Mesh;
            UpdateSharedMaterials(CurrentInstruction.Submeshes);
            MeshRenderer?.SharedMaterials = submeshMaterials;
            SendBones(s_WorldToBone, ref worldToBone);
            smartMesh.BuiltFrom.CopyFrom(CurrentInstruction);
        }

        UpdateBonesData();
    }

    public void UpdateSharedMaterials(List<SubmeshInstruction> instructions)
    {
        submeshMaterials.Clear();
        foreach (SubmeshInstruction instruction in instructions)
        {
            submeshMaterials.Add(instruction.Material);
        }
    }

    public override void ClearState()
    {
        base.ClearState();
        submeshMaterials.Clear();
        smartMesh?.BuiltFrom.Clear();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        smartMesh?.Mesh.Destroy();
    }

    private static Vector4 RowsOf(in Matrix3x2 matrix) => new(matrix.M11, matrix.M21, matrix.M12, matrix.M22);

    private static bool IsFlat(Vector4 rows) => Math.Abs((rows.X * rows.W) - (rows.Y * rows.Z)) < FlatArea;

    /// <summary>Vertices built while their bone had scale 0 are collapsed, so the mesh must be rebuilt when the bone grows.</summary>
    private bool HasFlatBoneUnfolded(ReadOnlySpan<Bone> bones)
    {
        for (int i = 0; i < bones.Length && 2 * i < worldToBone.Length; i++)
        {
            if (IsFlat(worldToBone[2 * i]) && !IsFlat(RowsOf(bones[i].World)))
            {
                return true;
            }
        }

        return false;
    }

    private void BuildMesh(Mesh mesh)
    {
        skinedMeshGenerator.settings = new SkinedMeshGenerator.Settings
        {
            zSpacing = ZSpacing,
            pmaVertexColors = PmaVertexColors,
            tintBlack = TintBlack,
            calculateTangents = CalculateTangents,
            addNormals = AddNormals,
        };
        skinedMeshGenerator.Begin();
        skinedMeshGenerator.BuildMeshWithArrays(CurrentInstruction);
        skinedMeshGenerator.FillVertexData(mesh);
        skinedMeshGenerator.FillTriangles(mesh);
        skinedMeshGenerator.FillLateVertexData(mesh);
    }

    private void UpdateBonesData() => SendBones(s_BoneToWorld, ref boneToWorld);

    private void SendBones(int property, ref Vector4[] values)
    {
        ReadOnlySpan<Bone> bones = Skeleton!.Bones;
        if (values.Length < 2 * bones.Length)
        {
            values = new Vector4[2 * bones.Length];
        }

        for (int i = 0; i < bones.Length; i++)
        {
            Matrix3x2 world = bones[i].World;
            values[2 * i] = RowsOf(world);
            values[(2 * i) + 1] = new Vector4(world.Translation, 0, 0);
        }

        IReadOnlyList<Material?> materials = MeshRenderer?.OwnMaterials ?? [];
        for (int i = 0; i < materials.Count; i++)
        {
            materials[i]?.SetVectorArray(property, values);
            materials[i]?.ReportOverflow = m_ReportOverflow ??= ReportTooManyBones;
        }
    }

    // The limit is the shader's, and a game may bring its own, so it is known only when the skeleton is drawn.
    private bool ReportTooManyBones(int property, int shaderLength)
    {
        if (property != s_WorldToBone && property != s_BoneToWorld)
        {
            return false;
        }

        // The arrays never shrink: they may be too long only because of an earlier skeleton.
        int limit = shaderLength / 2;
        if (Skeleton is { } skeleton && skeleton != m_ReportedSkeleton && skeleton.Bones.Length > limit)
        {
            m_ReportedSkeleton = skeleton;
            EngineConsole.Error($"[{GetType().Name}] {Name}: skeleton \"{skeleton.Data.Name}\" has {skeleton.Bones.Length} bones, "
                + $"but its shader holds only {limit}.");
        }

        return true;
    }
}
