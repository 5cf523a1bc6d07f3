using System.Diagnostics.CodeAnalysis;
using Engine.Graphics;
using Engine.Rendering;

namespace Engine.Skeletons;

/// <summary>Plays a skeleton's animations and shows it through the renderer beside it, posed on the processor.</summary>
[Requires(typeof(MeshRenderer))]
public class SkeletonAnimation : Component
{
    [Stored("skeleton")]
    private SkeletonData? m_Data;

    [Stored("animation")]
    private string? m_FirstAnimation;

    [Stored("loop")]
    private bool m_FirstLoops = true;

    [Stored("separators")]
    private string[]? m_SeparatorNames;

    private ClipPlayer? m_Player;
    private PosedMesh? m_PosedMesh;

    /// <summary>Setting it starts anew, in the setup pose.</summary>
    public SkeletonData? Data
    {
        get => m_Data;
        set
        {
            (m_Data, m_FirstAnimation, m_SeparatorNames) = (value, null, null);
            Initialize(overwrite: true, quiet: true);
        }
    }

    /// <summary>None without data, and once that is released.</summary>
    public SkeletonPose? Skeleton { get; private set; }

    /// <summary>The animation that plays.</summary>
    public SkeletonClip? Clip => m_Player?.Clip;

    /// <summary>Raised for each event of the animation, after the frame's pose is taken.</summary>
    public EngineEvent<ClipEvent> Happened { get; } = new();

    [field: Stored("timeScale")]
    public float TimeScale { get; set; } = 1;

    /// <summary>How much deeper each slot lies than the one before it.</summary>
    [field: Stored("zSpacing")]
    public float ZSpacing { get; set; }

    /// <summary>Whether vertex colours are premultiplied by alpha, as additive slots and the packaged shader need.</summary>
    [field: Stored("pmaVertexColors")]
    public bool PmaVertexColors { get; set; } = true;

    /// <summary>Whether vertices carry their slot's dark colour.</summary>
    [field: Stored("tintBlack")]
    public bool TintBlack { get; set; }

    [field: Stored("calculateTangents")]
    public bool CalculateTangents { get; set; }

    [field: Stored("addNormals")]
    public bool AddNormals { get; set; }

    /// <summary>Draws all slots with the material of the first page.</summary>
    [field: Stored("singleSubmesh")]
    public bool SingleSubmesh { get; set; }

    /// <inheritdoc cref="RenderInstruction.ImmutableTriangles"/>
    [field: Stored("immutableTriangles")]
    public bool ImmutableTriangles { get; set; }

    /// <summary>Materials that slots use in place of their page's.</summary>
    public Dictionary<Slot, Material> CustomSlotMaterials { get; } = [];

    /// <summary>Materials that stand in for others, in all slots.</summary>
    public Dictionary<Material, Material> CustomMaterialOverrides { get; } = [];

    /// <summary>Slots that begin a submesh of their own.</summary>
    public List<Slot> SeparatorSlots { get; } = [];

    protected RenderInstruction CurrentInstruction { get; } = new();

    protected MeshFilter? MeshFilter => field.IsAlive() ? field : field = GetComponent<MeshFilter>();

    protected MeshRenderer? MeshRenderer => field.IsAlive() ? field : field = GetComponent<MeshRenderer>();

    /// <summary>Makes the skeleton from the data.</summary>
    /// <param name="overwrite">Also when there is one already.</param>
    /// <param name="quiet">Having no data is no error.</param>
    public virtual void Initialize(bool overwrite, bool quiet = false)
    {
        if (Skeleton != null && !overwrite)
        {
            return;
        }

        ClearState();
        CustomSlotMaterials.Clear();
        SeparatorSlots.Clear();
        m_Player = null;
        Skeleton = m_Data.IsAlive() ? new SkeletonPose(m_Data) : null;
        if (Skeleton == null)
        {
            if (!quiet)
            {
                Complain("has no skeleton");
            }

            return;
        }

        foreach (string name in m_SeparatorNames ?? [])
        {
            if (Skeleton.FindSlot(name) is { } slot)
            {
                SeparatorSlots.Add(slot);
            }
            else
            {
                Complain($"has no slot \"{name}\"");
            }
        }

        if (m_FirstAnimation != null)
        {
            Play(m_FirstAnimation, m_FirstLoops);
        }
    }

    /// <summary>Plays an animation from its start; a name that the skeleton lacks is logged and changes nothing.</summary>
    public bool Play(string animation, bool loop = true)
    {
        Initialize(overwrite: false, quiet: true);
        if (Skeleton?.Data.FindClip(animation) is not { } clip)
        {
            Complain($"has no animation \"{animation}\"");
            return false;
        }

        m_Player = new ClipPlayer(clip, loop);
        Skeleton.Pose(clip, 0);
        return true;
    }

    /// <summary>Shows nothing until the next mesh step, which builds all anew.</summary>
    public virtual void ClearState()
    {
        CurrentInstruction.Clear();
        m_PosedMesh?.Target.BuiltFrom.Clear();
        MeshFilter?.SharedMesh = null;
        MeshRenderer?.SharedMaterials = [];
    }

    /// <summary>The mesh step: brings the renderer in line with the pose.</summary>
    public virtual void LateUpdateMesh()
    {
        if (!FillInstruction())
        {
            return;
        }

        m_PosedMesh ??= new PosedMesh();
        if (m_PosedMesh.Update(CurrentInstruction, this))
        {
            MeshFilter?.SharedMesh = m_PosedMesh.Target.Mesh;
            MeshRenderer?.SharedMaterials = CurrentInstruction.Submeshes.ConvertAll(submesh => submesh.Material);
        }
    }

    /// <summary>Rebuilds <see cref="CurrentInstruction"/> from the current pose.</summary>
    /// <returns>False when there is no skeleton.</returns>
    [MemberNotNullWhen(true, nameof(Skeleton))]
    protected bool FillInstruction()
    {
        if (Skeleton == null)
        {
            return false;
        }

        if (SingleSubmesh)
        {
            CurrentInstruction.BuildSingleSubmesh(Skeleton, Skeleton.Data.Pages[0].Material);
        }
        else
        {
            CurrentInstruction.Build(Skeleton, CustomSlotMaterials, SeparatorSlots, ImmutableTriangles);
        }

        CurrentInstruction.ReplaceMaterials(CustomMaterialOverrides);
        return true;
    }

    // Code that adds the component can give it data only afterwards.
    protected override void OnCreate() => Initialize(overwrite: false, quiet: true);

    protected override void OnFrame()
    {
        if (m_Player is not { } player || !m_Data.IsAlive())
        {
            return;
        }

        player.Advance(Time.Delta * TimeScale);
        Skeleton!.Pose(player.Clip, player.Time);

        // A listener may play something else.
        while (m_Player == player && player.TakeEvent() is { } happening)
        {
            Happened.Invoke(happening);
        }
    }

    protected override void OnLateFrame()
    {
        // The materials have gone with the data.
        if (Skeleton is { Data.IsDestroyed: true })
        {
            Data = null;
        }

        LateUpdateMesh();
    }

    protected override void OnDestroy()
    {
        Data = null;
        m_PosedMesh?.Target.Mesh.Destroy();
    }

    private void Complain(string what) => EngineConsole.Error($"[{GetType().Name}] {Name} {what}.");
}
