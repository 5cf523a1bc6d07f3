/*
 * Brings a mesh's vertex streams and indices into OpenGL buffers and connects those buffers to the
 * inputs of a shader program. Upload sends only what changed and has to run before BindMesh, which
 * relies on the buffers it made. BindMesh starts by switching off the arrays of the previous draw,
 * so BindInstances has to come after it. Both enable arrays through Feed, which records them in
 * m_FedInputs for the next BindMesh.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Engine.Graphics;

public partial class GraphicsDevice
{
    private static readonly int s_StreamCount = Enum.GetValues<MeshStream>().Length;

    // One bit for each vertex attribute array that is enabled.
    private uint m_FedInputs;

    private GpuMesh Upload(Mesh mesh)
    {
        if (mesh.Gpu?.Device != this)
        {
            mesh.Gpu = new GpuMesh(this, s_StreamCount);
            // Sets one bit for each stream: with 3 streams, (1 << 3) - 1 is 0b111. The new buffers
            // hold nothing yet, so everything must be sent.
            mesh.ChangedStreams = (1 << s_StreamCount) - 1;
            mesh.AreTrianglesChanged = true;
        }

        GpuMesh gpu = mesh.Gpu;
        if (mesh.ChangedStreams != 0)
        {
            for (int i = 0; i < s_StreamCount; i++)
            {
                ReadOnlySpan<byte> values = mesh.GetStream((MeshStream)i);
                // An empty stream sends nothing, and a buffer made for it earlier keeps its old
                // contents. A buffer alone therefore doesn't prove current data, and BindMesh asks
                // HasAll too.
                if ((mesh.ChangedStreams & (1 << i)) != 0 && !values.IsEmpty)
                {
                    gpu.Streams[i] ??= Own(GpuResourceKind.Buffer, m_Gl.GenBuffer());
                    Upload(BufferTargetARB.ArrayBuffer, gpu.Streams[i]!, values, BufferUsageARB.StaticDraw);
                }
            }

            mesh.ChangedStreams = 0;
        }

        if (mesh.AreTrianglesChanged)
        {
            UploadTriangles(mesh, gpu);
            mesh.AreTrianglesChanged = false;
        }

        return gpu;
    }

    /// <summary>
    /// Joins the indices of the submeshes in one buffer and notes each one's start and length,
    /// counted in indices: submeshes of 6 and 3 give (0, 6) and (6, 3).
    /// </summary>
    private void UploadTriangles(Mesh mesh, GpuMesh gpu)
    {
        gpu.Parts.Clear();
        var all = new List<int>();
        for (int i = 0; i < mesh.SubMeshCount; i++)
        {
            ReadOnlySpan<int> part = mesh.GetTriangles(i);
            gpu.Parts.Add((all.Count, part.Length));
            all.AddRange(part);
        }

        gpu.Indices ??= Own(GpuResourceKind.Buffer, m_Gl.GenBuffer());
        ReadOnlySpan<byte> indices = MemoryMarshal.AsBytes(CollectionsMarshal.AsSpan(all));
        Upload(BufferTargetARB.ElementArrayBuffer, gpu.Indices, indices, BufferUsageARB.StaticDraw);
    }

    private void Upload(BufferTargetARB target, GpuResource buffer, ReadOnlySpan<byte> bytes, BufferUsageARB usage)
    {
        m_Gl.BindBuffer(target, buffer.Name);
        m_Gl.BufferData(target, bytes, usage);
        m_UploadedBytes += bytes.Length;
    }

    private unsafe void BindMesh(Mesh mesh, GpuProgram program)
    {
        // The buffers behind the previous program's attributes may have been deleted.
        for (; m_FedInputs != 0; m_FedInputs &= m_FedInputs - 1)
        {
            // Takes the lowest set bit, which the loop's m & (m - 1) then clears: 0b1010 disables
            // location 1, then 3.
            m_Gl.DisableVertexAttribArray((uint)BitOperations.TrailingZeroCount(m_FedInputs));
        }

        GpuMesh gpu = mesh.Gpu!;
        m_Gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, gpu.Indices!.Name);
        foreach (GpuProgram.MeshInput input in program.MeshInputs)
        {
            // An input without full data gets one constant for all vertices, which OpenGL uses
            // because the loop above left its array disabled.
            if (gpu.Streams[(int)input.Stream] is not { } buffer || !mesh.HasAll(input.Stream))
            {
                // A mesh without vertex colours is white.
                float missing = input.Stream == MeshStream.Color ? 1 : 0;
                if (input.IsInteger)
                {
                    m_Gl.VertexAttribI4(input.Location, 0, 0, 0, 0);
                }
                else
                {
                    m_Gl.VertexAttrib4(input.Location, missing, missing, missing, missing);
                }

                continue;
            }

            (int width, VertexAttribPointerType type, nint offset) = input switch
            {
                { IsBoneIndex: true } => (4, VertexAttribPointerType.Int, 16),
                { Stream: MeshStream.Color } => (4, VertexAttribPointerType.UnsignedByte, 0),
                { Stream: MeshStream.BoneWeights or MeshStream.Tangent } => (4, VertexAttribPointerType.Float, 0),
                { Stream: MeshStream.Position or MeshStream.Normal } => (3, VertexAttribPointerType.Float, 0),
                _ => (2, VertexAttribPointerType.Float, (nint)0),
            };
            m_Gl.BindBuffer(BufferTargetARB.ArrayBuffer, buffer.Name);
            Feed(input.Location);
            // The stride spans a whole stream element; bone indices start 16 bytes in, after four
            // float weights.
            uint stride = (uint)Mesh.SizeOf(input.Stream);
            if (input.IsInteger)
            {
                // Keeps the values integers. The other call converts them to float, and scales
                // bytes so that 255 becomes 1.
                m_Gl.VertexAttribIPointer(input.Location, width, VertexAttribIType.Int, stride, (void*)offset);
            }
            else
            {
                m_Gl.VertexAttribPointer(input.Location, width, type, type == VertexAttribPointerType.UnsignedByte, stride, (void*)offset);
            }

            // An earlier program may have read instance data at this location, which leaves its
            // divisor at 1.
            m_Gl.VertexAttribDivisor(input.Location, 0);
        }
    }

    /// <summary>
    /// firstNumber and the offsets count floats, not bytes. A mat4 takes four locations in a row,
    /// one for each column: with firstNumber 20 and offset 4, column 8 starts at (24 + 8) * 4 = 128
    /// bytes.
    /// </summary>
    private unsafe void BindInstances(GpuProgram program, int firstNumber)
    {
        m_Gl.BindBuffer(BufferTargetARB.ArrayBuffer, m_InstanceBuffer!.Name);
        foreach (GpuProgram.InstanceInput input in program.InstanceInputs)
        {
            int offset = firstNumber + input.Offset;
            for (int column = 0; column < input.Width; column += 4)
            {
                uint location = input.Location + (uint)(column / 4);
                Feed(location);
                m_Gl.VertexAttribPointer(location, Math.Min(4, input.Width), VertexAttribPointerType.Float, false,
                    (uint)program.InstanceSize * sizeof(float), (void*)((offset + column) * sizeof(float)));
                m_Gl.VertexAttribDivisor(location, 1);
            }
        }
    }

    private void Feed(uint location)
    {
        // The mask has 32 bits, so locations must stay below 32.
        uint bit = 1u << (int)location;
        if ((m_FedInputs & bit) == 0)
        {
            m_FedInputs |= bit;
            m_Gl.EnableVertexAttribArray(location);
        }
    }
}
