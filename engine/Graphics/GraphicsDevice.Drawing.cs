/*
 * Draws lists of calls with as few instanced draws as their order allows. Collect first turns the
 * calls into batches and gathers the numbers of all instances in one array. Draw then uploads that
 * array once and goes through the batches, setting program, pass, properties and buffers for each.
 * ValuesOf finds a property's values for both steps, and Take compares them with those last
 * uploaded to spare needless uniform calls. The batches and the array are fields only for reuse,
 * and each Draw starts them afresh.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Engine.Graphics;

public partial class GraphicsDevice
{
    private readonly List<Batch> m_Batches = [];
    private GpuResource? m_InstanceBuffer;
    /// <summary>
    /// Only the first m_InstanceNumberCount entries count; those behind them may be left from
    /// earlier draws. The array grows and doesn't shrink.
    /// </summary>
    private float[] m_InstanceNumbers = new float[4096];
    private int m_InstanceNumberCount;

    /// <summary>Shader values that apply where neither the draw nor its material sets them.</summary>
    internal PropertyBlock Globals { get; } = new();

    /// <summary>Draws in the given order; neighbours that differ only in what shaders read per instance go together.</summary>
    internal void Draw(ReadOnlySpan<DrawCall> calls)
    {
        if (IsTargetGone)
        {
            return;
        }

        // Comes before any drawing state is set, because it may upload meshes and prepare
        // textures, and may find nothing to draw.
        Collect(calls);
        if (m_Batches.Count == 0)
        {
            return;
        }

        BeginDrawing();
        m_InstanceBuffer ??= Own(GpuResourceKind.Buffer, m_Gl.GenBuffer());
        Upload(BufferTargetARB.ArrayBuffer, m_InstanceBuffer,
            MemoryMarshal.AsBytes(m_InstanceNumbers.AsSpan(0, m_InstanceNumberCount)), BufferUsageARB.StreamDraw);
        // Known only within this call, so the first batch binds its mesh in any case.
        Mesh? lastMesh = null;
        GpuProgram? lastProgram = null;
        foreach (ref readonly Batch batch in CollectionsMarshal.AsSpan(m_Batches))
        {
            // A batch's first call speaks for all that joined it: CanJoin has made sure that they
            // agree in everything but the instance numbers.
            ref readonly DrawCall call = ref calls[batch.Call];
            GpuMesh mesh = call.Mesh.Gpu!;
            UseProgram(batch.Program);
            UsePass(call.Pass);
            ApplyProperties(batch.Program, call);
            if (lastMesh != call.Mesh || lastProgram != batch.Program)
            {
                BindMesh(call.Mesh, batch.Program);
                (lastMesh, lastProgram) = (call.Mesh, batch.Program);
            }

            // Needed even if mesh and program stay the same, as each batch has its numbers at
            // another place in the shared buffer.
            BindInstances(batch.Program, batch.FirstNumber);
            (int start, int count) = mesh.Parts[call.SubMesh];
            unsafe
            {
                // Parts count in indices, but OpenGL wants an offset in bytes: a start of 6
                // becomes 24.
                m_Gl.DrawElementsInstanced(
                    PrimitiveType.Triangles, (uint)count, DrawElementsType.UnsignedInt, (void*)(start * sizeof(int)), (uint)batch.Count);
            }

            m_Draws++;
            m_Instances += batch.Count;
        }
    }

    private void Collect(ReadOnlySpan<DrawCall> calls)
    {
        m_Batches.Clear();
        m_InstanceNumberCount = 0;
        for (int i = 0; i < calls.Length; i++)
        {
            ref readonly DrawCall call = ref calls[i];
            int count = call.Instances.IsEmpty ? 1 : call.Instances.Length;
            // A joining call skips the checks below, since the batch's first call passed them with
            // the same mesh, material, pass and textures. Calls that were left out in between
            // don't end a batch.
            if (m_Batches.Count > 0 && CanJoin(calls[m_Batches[^1].Call], call, m_Batches[^1].Program))
            {
                // A batch is a struct, so it must be changed by reference in the list and not in a
                // copy. The list must not grow while the reference is in use.
                ref Batch last = ref CollectionsMarshal.AsSpan(m_Batches)[^1];
                last.Count++;
                AddInstances(call, last.Program, 1);
                continue;
            }

            // The tests for destroyed objects stand first, so that no program or texture is sought
            // for them. A call that can't be drawn is dropped and the others go on.
            if (call.Mesh.IsDestroyed || call.Material.IsDestroyed || call.Material.Shader.IsDestroyed
                || ProgramOf(call.Material, call.Pass) is not { } program || !PrepareTextures(program, call))
            {
                continue;
            }

            // The part's number is tested first, because it is the index into Parts.
            if (call.SubMesh >= call.Mesh.SubMeshCount || Upload(call.Mesh).Parts[call.SubMesh].Count == 0)
            {
                continue;
            }

            // FirstNumber has to be read before AddInstances moves the count on.
            m_Batches.Add(new Batch { Program = program, Call = i, FirstNumber = m_InstanceNumberCount, Count = count });
            AddInstances(call, program, count);
        }
    }

    private static bool CanJoin(in DrawCall first, in DrawCall next, GpuProgram program)
    {
        if (first.Mesh != next.Mesh || first.SubMesh != next.SubMesh || first.Material != next.Material || first.Pass != next.Pass
            || !next.MayJoin || !first.Material.IsInstanced || !first.Instances.IsEmpty || !next.Instances.IsEmpty)
        {
            return false;
        }

        // Only uniforms have to agree. A property that the program reads per instance may differ,
        // as AddInstances writes it for each call.
        if (first.Properties != next.Properties)
        {
            foreach (GpuProgram.Uniform uniform in program.Uniforms)
            {
                if (!PropertyBlock.AreEqual(first.Properties, next.Properties, uniform.Id))
                {
                    return false;
                }
            }
        }

        return true;
    }

    private void AddInstances(in DrawCall call, GpuProgram program, int count)
    {
        int start = m_InstanceNumberCount;
        // Claims the room for all inputs of these instances, which lie interleaved: instance i
        // begins at i * InstanceSize.
        m_InstanceNumberCount += count * program.InstanceSize;
        if (m_InstanceNumberCount > m_InstanceNumbers.Length)
        {
            Array.Resize(ref m_InstanceNumbers, Math.Max(m_InstanceNumberCount, m_InstanceNumbers.Length * 2));
        }

        // Taken after the resize, which may have replaced the array. The room can hold old
        // numbers, so each input must be written in full.
        Span<float> numbers = m_InstanceNumbers.AsSpan(start, count * program.InstanceSize);
        foreach (GpuProgram.InstanceInput input in program.InstanceInputs)
        {
            if (input.Id == ObjectToWorld)
            {
                for (int i = 0; i < count; i++)
                {
                    Matrix4x4 place = call.Instances.IsEmpty ? call.ObjectToWorld : call.Instances.Span[i];
                    MemoryMarshal.Write(MemoryMarshal.AsBytes(numbers[((i * program.InstanceSize) + input.Offset)..]), place);
                }

                continue;
            }

            ReadOnlySpan<float> values = ValuesOf(call, input.Id, out int width);
            for (int i = 0; i < count; i++)
            {
                Span<float> target = numbers.Slice((i * program.InstanceSize) + input.Offset, input.Width);
                // A property with one value gives it to all instances.
                int first = values.Length > width ? i * width : 0;
                // Limits the copy to what the property has, what the input holds and what is left
                // of the list. With 8 values of width 4, the third instance starts at 8, gets none
                // and is cleared to 0.
                int given = Math.Min(Math.Min(width, input.Width), Math.Max(0, values.Length - first));
                values.Slice(Math.Min(first, values.Length), given).CopyTo(target);
                target[given..].Clear();
            }
        }
    }

    private void ApplyProperties(GpuProgram program, in DrawCall call)
    {
        foreach (GpuProgram.Uniform uniform in program.Uniforms)
        {
            if (uniform.Kind == UniformKind.Texture)
            {
                BindTexture(uniform.Unit, TextureOf(call, uniform.Id));
                continue;
            }

            ReadOnlySpan<float> values = ValuesOf(call, uniform.Id, out int width);
            // The material's own handler is asked each time, and if it returns true, nothing is
            // logged. Otherwise the console hears of it once per uniform, as this runs for every
            // batch.
            if (uniform.Count > 1 && values.Length > uniform.Count * width
                && call.Material.ReportOverflow?.Invoke(uniform.Id, uniform.Count) != true && !uniform.HasOverflowed)
            {
                uniform.HasOverflowed = true;
                EngineConsole.Error($"[Shader] {call.Material.Shader.Name} holds only {uniform.Count} of the {values.Length / width} "
                    + $"values that {call.Material.Name} gives for {ShaderProperty.NameOf(uniform.Id)}.");
            }

            // A uniform keeps its value in the program from draw to draw, so one that nothing sets
            // must go back to its initial value.
            if (values.IsEmpty ? Take(uniform, uniform.Initial, uniform.Width) : Take(uniform, values, width))
            {
                SetUniform(uniform);
            }
        }
    }

    /// <summary>A vector may be given for a single number, and an array may be given in part: what is missing is 0.</summary>
    /// <returns>Whether the uniform has changed and must be uploaded.</returns>
    private static bool Take(GpuProgram.Uniform uniform, ReadOnlySpan<float> values, int width)
    {
        Span<float> last = uniform.Last;

        // Long arrays, such as a skeleton's bones, go in one piece.
        if (width == uniform.Width)
        {
            return Take(last, values);
        }

        bool isChanged = false;
        for (int i = 0; i < uniform.Count; i++)
        {
            // Elements are matched one by one when the widths differ: for two uniforms of width 3,
            // eight values of width 4 give the values 0 to 2 and 4 to 6. The length must be a
            // multiple of width.
            ReadOnlySpan<float> value = i * width < values.Length ? values.Slice(i * width, width) : [];
            // This operator evaluates its right side even if a change was already found, so that
            // each element gets stored.
            isChanged |= Take(last.Slice(i * uniform.Width, uniform.Width), value);
        }

        return isChanged;
    }

    private static bool Take(Span<float> last, ReadOnlySpan<float> values)
    {
        ReadOnlySpan<float> given = values[..Math.Min(values.Length, last.Length)];
        Span<float> rest = last[given.Length..];
        // Compares bytes, so that an unchanged NaN counts as equal. What lies behind the given
        // values must already be 0: [1, 2, 3] followed by [1, 2] is a change and leaves [1, 2, 0].
        bool isChanged = !MemoryMarshal.AsBytes(last).StartsWith(MemoryMarshal.AsBytes(given))
            || MemoryMarshal.AsBytes(rest).ContainsAnyExcept((byte)0);
        given.CopyTo(last);
        rest.Clear();
        return isChanged;
    }

    private void SetUniform(GpuProgram.Uniform uniform)
    {
        ReadOnlySpan<float> values = uniform.Last;
        // Textures have no case here, as ApplyProperties binds them to their units instead.
        switch (uniform.Kind)
        {
            case UniformKind.Float:
                m_Gl.Uniform1(uniform.Location, values);
                break;
            case UniformKind.Vector2:
                m_Gl.Uniform2(uniform.Location, values);
                break;
            case UniformKind.Vector3:
                m_Gl.Uniform3(uniform.Location, values);
                break;
            case UniformKind.Vector4:
                m_Gl.Uniform4(uniform.Location, values);
                break;
            case UniformKind.Matrix:
                // Our matrices lie in memory as OpenGL wants them: rows here are columns there.
                m_Gl.UniformMatrix4(uniform.Location, false, values);
                break;
        }
    }

    /// <summary>
    /// The first source with values wins: the call, its material, the globals, then the shader's
    /// defaults. The width comes from the same source as the values, and an empty result means that
    /// none has the property.
    /// </summary>
    private ReadOnlySpan<float> ValuesOf(in DrawCall call, int id, out int width)
    {
        width = 0;
        ReadOnlySpan<float> values = call.Properties is { } own ? own.Find(id, out width) : default;
        if (values.IsEmpty)
        {
            values = call.Material.Properties.Find(id, out width);
        }

        if (values.IsEmpty)
        {
            values = Globals.Find(id, out width);
        }

        return values.IsEmpty ? call.Material.Shader.Defaults.Find(id, out width) : values;
    }

    /// <summary>
    /// Call is an index into the list given to Draw, so a batch means nothing after it. FirstNumber
    /// counts floats, not bytes or instances.
    /// </summary>
    private struct Batch
    {
        public GpuProgram Program;
        public int Call;
        public int FirstNumber;
        public int Count;
    }
}
