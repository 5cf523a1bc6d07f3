/*
 * Turns one culling result into an ordered run of draw calls. Fill goes through the renderers,
 * then the queued instanced draws, drops what the filter rejects and has a View make a sort key
 * for the rest. Add then appends a call to m_Found and a key to m_Keys for each shader pass with a
 * wanted tag, and the key's Index ties the two together. Only the keys are sorted; m_Sorted then
 * takes the calls in key order, and Calls and Materials read from it.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>What a camera sees of some queues, in the order in which it is drawn. It is valid until the frame ends.</summary>
public sealed class RendererList
{
    private readonly List<DrawCall> m_Found = [];
    private readonly List<SortKey> m_Keys = [];
    private readonly List<DrawCall> m_Sorted = [];

    /// <summary>The names of the materials, in order.</summary>
    public IEnumerable<string> Materials => m_Sorted.Select(call => call.Material.Name);

    /// <summary>
    /// The span looks straight into the storage of m_Sorted, so don't hold it across Clear or Fill.
    /// </summary>
    internal ReadOnlySpan<DrawCall> Calls => CollectionsMarshal.AsSpan(m_Sorted);

    internal void Clear()
    {
        m_Found.Clear();
        m_Keys.Clear();
        m_Sorted.Clear();
    }

    internal void Fill(in RendererListSettings settings)
    {
        Clear();
        var view = new View(settings.Drawing.Sorting);
        foreach (Renderer renderer in settings.Culling.Renderers)
        {
            if (!Takes(settings.Filtering, renderer.Owner.Layer, renderer.RenderingLayerMask)
                || renderer.DrawnMesh is not { IsDestroyed: false } mesh)
            {
                continue;
            }

            Material?[] materials = renderer.Materials;
            for (int i = 0; i < materials.Length; i++)
            {
                // The slot number doubles as the submesh index, so an empty or destroyed material
                // leaves out just that submesh.
                if (!materials[i].IsAlive() || !settings.Filtering.Queues.Contains(materials[i]!.RenderQueue))
                {
                    continue;
                }

                var call = new DrawCall(mesh, i, materials[i]!, null!, renderer.Properties) { ObjectToWorld = renderer.ObjectToWorld };
                Add(settings.Drawing, call, view.KeyOf(
                    renderer.SortingLayer, renderer.Priority, renderer.WorldBounds.Center, call.Material, mesh, renderer.Order));
            }
        }

        foreach (InstancedDraw draw in settings.Culling.Draws)
        {
            Material material = draw.Settings.Material;
            if (!material.IsAlive() || !draw.Mesh.IsAlive()
                || !Takes(settings.Filtering, draw.Settings.Layer, draw.Settings.RenderingLayerMask)
                || !settings.Filtering.Queues.Contains(material.RenderQueue))
            {
                continue;
            }

            var call = new DrawCall(draw.Mesh, draw.SubMesh, material, null!, draw.Properties) { Instances = draw.Places };
            // All instances share one key, measured from the centre of their common bounds, so
            // they aren't sorted among themselves. Their sorting layer is fixed at 0.
            Add(settings.Drawing, call, view.KeyOf(
                0, draw.Settings.Priority, draw.Settings.WorldBounds.Center, material, draw.Mesh, draw.Order));
        }

        Span<SortKey> keys = CollectionsMarshal.AsSpan(m_Keys);
        if (!IsInOrder(keys))
        {
            keys.Sort();
        }

        foreach (ref readonly SortKey key in keys)
        {
            m_Sorted.Add(m_Found[key.Index]);
        }
    }

    // A 2D world is often already in back-to-front order, and checking costs far less than sorting.
    private static bool IsInOrder(ReadOnlySpan<SortKey> keys)
    {
        for (int i = 1; i < keys.Length; i++)
        {
            if (keys[i - 1].CompareTo(keys[i]) > 0)
            {
                return false;
            }
        }

        return true;
    }

    /// <summary>
    /// Both masks must match: layer 3 is tested as the bit value 8, while renderingLayers is a mask
    /// already and needs just one bit in common.
    /// </summary>
    private static bool Takes(in FilteringSettings filter, int layer, uint renderingLayers) =>
        (filter.LayerMask & (1 << layer)) != 0 && (filter.RenderingLayerMask & renderingLayers) != 0;

    /// <summary>
    /// Tags are matched against the shader of the call's own material, and the key made from that
    /// material is kept even when an override is drawn. A shader with two matching passes adds two
    /// draws, both with the override pass if there is an override.
    /// </summary>
    private void Add(in DrawingSettings drawing, in DrawCall call, SortKey key)
    {
        foreach (ShaderPass pass in call.Material.Shader.Passes)
        {
            // By index: an enumerator for each thing drawn would be garbage.
            for (int i = 0; i < drawing.Tags.Count; i++)
            {
                if (pass.TagId == drawing.Tags[i].Id)
                {
                    m_Keys.Add(key with { Index = m_Found.Count });
                    m_Found.Add(call with
                    {
                        Material = drawing.OverrideMaterial ?? call.Material,
                        Pass = drawing.OverrideMaterial?.Shader.Passes[drawing.OverridePass] ?? pass,
                        MayJoin = drawing.UsesInstancing,
                    });
                    // One match is enough: going on would add the pass again if the list held the
                    // same tag twice.
                    break;
                }
            }
        }
    }

    /// <summary>The camera's viewpoint and the sorting criteria, from which the sort keys are made.</summary>
    private readonly struct View
    {
        private readonly SortingCriteria m_Criteria;
        private readonly Vector3 m_Position;
        private readonly Vector3 m_Forward;
        private readonly bool m_IsOrthographic;

        public View(SortingSettings settings)
        {
            m_Criteria = settings.Criteria;
            m_Position = settings.Camera.Transform.Position;
            m_Forward = Vector3.Transform(Vector3.UnitZ, settings.Camera.Transform.Rotation);
            m_IsOrthographic = settings.Camera.IsOrthographic;
        }

        /// <summary>
        /// A criterion that isn't asked for leaves its field at 0, so the next field decides.
        /// BackToFront negates the distance, so that 10 comes before 3, and wins over
        /// QuantizedFrontToBack. Quantizing keeps the exponent and the top three mantissa bits: 8
        /// and 8.5 both give 1040, 9 gives 1041. State has the material's id in its upper half; the
        /// uint cast keeps a negative mesh id from overwriting it.
        /// </summary>
        public SortKey KeyOf(int layer, int priority, Vector3 center, Material material, Mesh mesh, long order)
        {
            // Orthographic depth runs along the view direction, perspective depth is the straight
            // distance: from the origin looking along +Z, a centre at (3, 0, 4) gives 4 or 5.
            float distance = m_IsOrthographic ? Vector3.Dot(center - m_Position, m_Forward) : Vector3.Distance(center, m_Position);
            bool isBackToFront = m_Criteria.HasFlag(SortingCriteria.BackToFront);
            return new SortKey
            {
                Layer = m_Criteria.HasFlag(SortingCriteria.SortingLayer) ? layer : 0,
                Queue = m_Criteria.HasFlag(SortingCriteria.RenderQueue) ? material.RenderQueue : 0,
                Priority = m_Criteria.HasFlag(SortingCriteria.RendererPriority) ? priority : 0,
                Distance = isBackToFront ? -distance : m_Criteria.HasFlag(SortingCriteria.QuantizedFrontToBack) ? Quantize(distance) : 0,
                // Grouping transparent draws by state would change how they blend.
                State = m_Criteria.HasFlag(SortingCriteria.OptimizeStateChanges) && !isBackToFront
                    ? ((long)material.InstanceId << 32) | (uint)mesh.InstanceId : 0,
                Order = order,
            };
        }

        // Eight steps for each doubling of the distance.
        private static float Quantize(float distance) => BitConverter.SingleToInt32Bits(Math.Max(0, distance)) >> 20;
    }

    private readonly record struct SortKey : IComparable<SortKey>
    {
        public int Layer { get; init; }

        public int Queue { get; init; }

        public int Priority { get; init; }

        public float Distance { get; init; }

        public long State { get; init; }

        public long Order { get; init; }

        public int Index { get; init; }

        /// <summary>
        /// The first field that differs decides. Index differs for each key in a list, so no two
        /// tie, and the order stays repeatable although the span's sort isn't stable.
        /// </summary>
        public int CompareTo(SortKey other)
        {
            int result = Layer.CompareTo(other.Layer);
            if (result == 0)
            {
                result = Queue.CompareTo(other.Queue);
            }

            if (result == 0)
            {
                result = Priority.CompareTo(other.Priority);
            }

            if (result == 0)
            {
                result = Distance.CompareTo(other.Distance);
            }

            if (result == 0)
            {
                result = State.CompareTo(other.State);
            }

            if (result == 0)
            {
                result = Order.CompareTo(other.Order);
            }

            return result == 0 ? Index.CompareTo(other.Index) : result;
        }
    }
}
