/*
 * Turns a shader pass and a material's keywords into a linked OpenGL program with a table of its
 * inputs and uniforms. ProgramOf answers from the cache held by the pass and calls Compile on a
 * miss. Compile builds both stages, links them and lets Describe read back what the linked program
 * uses. A stage, link or unsupported type that fails is logged and gives null, which is cached
 * just like a program.
 */
using Silk.NET.OpenGL;

namespace Engine.Graphics;

public partial class GraphicsDevice
{
    internal static int ObjectToWorld { get; } = ShaderProperty.ToId("ObjectToWorld");

    /// <summary>The pass compiled for a material's keywords; none when the shader is faulty, which is logged once.</summary>
    private GpuProgram? ProgramOf(Material material, ShaderPass pass)
    {
        // A program belongs to one device, so an entry made by another counts as a miss and is
        // overwritten below. A known null is returned as it is, without compiling again.
        if (pass.Programs.TryGetValue(material.Keywords, out (GraphicsDevice Device, GpuProgram? Program) known) && known.Device == this)
        {
            return known.Program;
        }

        GpuProgram? program = Compile(material, pass);
        pass.Programs[material.Keywords] = (this, program);
        return program;
    }

    private GpuProgram? Compile(Material material, ShaderPass pass)
    {
        Shader shader = material.Shader;
        // Bit i of Keywords switches on the shader's keyword i: a mask of 5, 0b101, defines the
        // first and the third.
        string defines = $"#define PASS_{pass.Tag}\n" + string.Concat(shader.Keywords
            .Where((_, i) => (material.Keywords & (1u << i)) != 0).Select(keyword => $"#define {keyword}\n"));
        uint vertex = CompileStage(ShaderType.VertexShader, $"#define VERTEX\n{defines}", shader);
        // Compiled even when the vertex stage failed, so the errors of both are logged in one go.
        uint fragment = CompileStage(ShaderType.FragmentShader, $"#define FRAGMENT\n{defines}", shader);
        if (vertex == 0 || fragment == 0)
        {
            m_Gl.DeleteShader(vertex);
            m_Gl.DeleteShader(fragment);
            return null;
        }

        uint name = m_Gl.CreateProgram();
        m_Gl.AttachShader(name, vertex);
        m_Gl.AttachShader(name, fragment);
        m_Gl.LinkProgram(name);
        // The program keeps its attached stages alive until it is deleted itself.
        m_Gl.DeleteShader(vertex);
        m_Gl.DeleteShader(fragment);
        if (m_Gl.GetProgram(name, ProgramPropertyARB.LinkStatus) == 0)
        {
            return Refuse(m_Gl.GetProgramInfoLog(name).TrimEnd());
        }

        try
        {
            return Describe(name);
        }
        catch (NotSupportedException exception)
        {
            return Refuse(exception.Message);
        }

        GpuProgram? Refuse(string reason)
        {
            // Describe passes the name to Own only in its last step, so a refused program has no
            // owner yet and is deleted directly.
            EngineConsole.Error($"[Shader] {shader.Name}, pass {pass.Tag}, can't be used: {reason}");
            m_Gl.DeleteProgram(name);
            return null;
        }
    }

    private uint CompileStage(ShaderType type, string defines, Shader shader)
    {
        uint stage = m_Gl.CreateShader(type);
        m_Gl.ShaderSource(stage, $"#version 330 core\n{defines}#line 1\n{shader.Source}");
        m_Gl.CompileShader(stage);
        if (m_Gl.GetShader(stage, ShaderParameterName.CompileStatus) == 0)
        {
            EngineConsole.Error($"[Shader] {shader.Name} doesn't compile: {m_Gl.GetShaderInfoLog(stage).TrimEnd()}");
            m_Gl.DeleteShader(stage);
            return 0;
        }

        return stage;
    }

    private GpuProgram Describe(uint name)
    {
        var meshInputs = new List<GpuProgram.MeshInput>();
        var instanceInputs = new List<GpuProgram.InstanceInput>();
        int instanceSize = 0;
        int inputCount = m_Gl.GetProgram(name, ProgramPropertyARB.ActiveAttributes);
        for (uint i = 0; i < inputCount; i++)
        {
            string input = m_Gl.GetActiveAttrib(name, i, out _, out AttributeType type);
            int location = m_Gl.GetAttribLocation(name, input);
            // Built-in inputs such as gl_VertexID can be listed as active but have no location.
            if (location < 0)
            {
                continue;
            }

            if (input == "BoneIndices")
            {
                bool isInteger = type is AttributeType.Int or AttributeType.IntVec2 or AttributeType.IntVec3 or AttributeType.IntVec4;
                // Weights and indices share one stream; the flag makes BindMesh read at the offset
                // of the indices.
                meshInputs.Add(new GpuProgram.MeshInput(MeshStream.BoneWeights, (uint)location, IsBoneIndex: true, IsInteger: isInteger));
            }
            else if (Enum.TryParse(input, out MeshStream stream))
            {
                meshInputs.Add(new GpuProgram.MeshInput(stream, (uint)location, IsBoneIndex: false));
            }
            else
            {
                int width = type switch
                {
                    AttributeType.Float => 1,
                    AttributeType.FloatVec2 => 2,
                    AttributeType.FloatVec3 => 3,
                    AttributeType.FloatVec4 => 4,
                    AttributeType.FloatMat4 => 16,
                    _ => throw new NotSupportedException($"input {input} has type {type}; only float types and mat4 are served."),
                };
                // Instance data is packed in the order OpenGL lists the inputs, measured in
                // floats: a mat4 followed by a vec4 gets offsets 0 and 16, and the instance size
                // becomes 20.
                instanceInputs.Add(new GpuProgram.InstanceInput(ShaderProperty.ToId(input), (uint)location, width, instanceSize));
                instanceSize += width;
            }
        }

        var uniforms = new List<GpuProgram.Uniform>();
        int unit = 0;
        m_Gl.UseProgram(name);
        // The driver's program was changed without the UseProgram method, so the remembered one is
        // dropped; otherwise the next call could skip a bind it needs.
        m_Program = null;
        int uniformCount = m_Gl.GetProgram(name, ProgramPropertyARB.ActiveUniforms);
        for (uint i = 0; i < uniformCount; i++)
        {
            string uniform = m_Gl.GetActiveUniform(name, i, out int count, out UniformType type);
            int location = m_Gl.GetUniformLocation(name, uniform);
            (UniformKind kind, int width) = type switch
            {
                UniformType.Float => (UniformKind.Float, 1),
                UniformType.FloatVec2 => (UniformKind.Vector2, 2),
                UniformType.FloatVec3 => (UniformKind.Vector3, 3),
                UniformType.FloatVec4 => (UniformKind.Vector4, 4),
                UniformType.FloatMat4 => (UniformKind.Matrix, 16),
                UniformType.Sampler2D => (UniformKind.Texture, 0),
                _ => throw new NotSupportedException(
                    $"property {uniform} has type {type}; only float types, mat4 and sampler2D are served."),
            };
            // An array reports the name of its first element.
            string property = uniform.EndsWith("[0]", StringComparison.Ordinal) ? uniform[..^3] : uniform;
            // Receives the values the program starts with, such as defaults in the shader source,
            // element after element. Textures have width 0 and get an empty array.
            float[] initial = new float[width * count];
            for (int element = 0; element < count && width > 0; element++)
            {
                // Each further element's location is asked for by name: element 2 of a vec3 array
                // fills initial[6] to initial[8].
                int place = element == 0 ? location : m_Gl.GetUniformLocation(name, $"{property}[{element}]");
                m_Gl.GetUniform(name, place, initial.AsSpan(element * width, width));
            }

            int id = ShaderProperty.ToId(property);
            if (kind == UniformKind.Texture)
            {
                if (unit == TextureUnits)
                {
                    throw new NotSupportedException($"it reads more than {TextureUnits} textures.");
                }

                // The program itself stores a sampler's unit, so setting it once is enough, but
                // the program must be current.
                m_Gl.Uniform1(location, unit);
            }

            uniforms.Add(new GpuProgram.Uniform(id, location, kind, count, kind == UniformKind.Texture ? unit++ : -1, initial));
        }

        return new GpuProgram(Own(GpuResourceKind.Program, name))
        {
            Uniforms = [.. uniforms],
            MeshInputs = [.. meshInputs],
            InstanceInputs = [.. instanceInputs],
            InstanceSize = instanceSize,
        };
    }
}
