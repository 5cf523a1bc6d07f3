/*
 * Remembers which program and pass settings the driver has, so that UseProgram and UsePass call it
 * only for a difference, and counts those switches in m_StateChanges. This works only while the
 * fields agree with the driver: code that changes such state by another way must set the field to
 * null, which forces the next call through. ForgetState does that after foreign OpenGL calls and
 * sets other state to fixed values.
 */
using Silk.NET.OpenGL;

namespace Engine.Graphics;

public partial class GraphicsDevice
{
    private const int TextureUnits = 16;

    private readonly uint[] m_BoundTextures = new uint[TextureUnits];
    private GpuProgram? m_Program;
    /// <summary>
    /// Stands for its settings, not for the pass itself: another pass with equal settings changes
    /// nothing. ClearBound sets it to null because it opens the write masks.
    /// </summary>
    private ShaderPass? m_Pass;

    /// <summary>To be called after someone else has used OpenGL in this context. The screen is the target again.</summary>
    public void ForgetState()
    {
        m_Gl.BindVertexArray(m_VertexArray);
        m_Gl.Disable(EnableCap.StencilTest);
        m_Gl.Disable(EnableCap.CullFace);
        m_Gl.Disable(EnableCap.ScissorTest);
        m_Gl.Disable(EnableCap.FramebufferSrgb);
        // Rows are packed without gaps: at OpenGL's default alignment of 4, a row of 3 bytes would
        // take 4.
        m_Gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
        m_Gl.PixelStore(PixelStoreParameter.PackAlignment, 1);
        m_Gl.PixelStore(PixelStoreParameter.UnpackRowLength, 0);
        m_Gl.PixelStore(PixelStoreParameter.PackRowLength, 0);
        m_Gl.StencilMask(0xFF);
        m_Gl.DepthFunc(DepthFunction.Lequal);
        m_Gl.BlendEquation(BlendEquationModeEXT.FuncAdd);
        for (uint unit = 0; unit < TextureUnits; unit++)
        {
            // A bound sampler object would override the texture's own filtering and wrapping.
            m_Gl.BindSampler(unit, 0);
        }

        Array.Clear(m_BoundTextures);
        m_Program = null;
        m_Pass = null;
        m_TargetColor = null;
        m_TargetDepth = null;
        m_Viewport = new Rect(0, 0, ScreenWidth, ScreenHeight);
        // Reads the target and viewport set above, so it comes last.
        BindTarget();
    }

    private void UseProgram(GpuProgram program)
    {
        if (m_Program != program)
        {
            m_Program = program;
            m_StateChanges++;
            m_Gl.UseProgram(program.Resource.Name);
        }
    }

    private void UsePass(ShaderPass pass)
    {
        if (m_Pass is { } last && last.Blend == pass.Blend && last.TestsDepth == pass.TestsDepth
            && last.WritesDepth == pass.WritesDepth && last.WritesColor == pass.WritesColor)
        {
            return;
        }

        m_Pass = pass;
        m_StateChanges++;
        Switch(EnableCap.Blend, pass.Blend != BlendMode.Off);
        switch (pass.Blend)
        {
            case BlendMode.Alpha:
                // Alpha has its own factors so that coverage adds up: 0.5 over 0.5 gives 0.5 + 0.5
                // * 0.5 = 0.75, where SrcAlpha would give 0.5.
                m_Gl.BlendFuncSeparate(
                    BlendingFactor.SrcAlpha, BlendingFactor.OneMinusSrcAlpha, BlendingFactor.One, BlendingFactor.OneMinusSrcAlpha);
                break;
            case BlendMode.Premultiplied:
                m_Gl.BlendFunc(BlendingFactor.One, BlendingFactor.OneMinusSrcAlpha);
                break;
            case BlendMode.Additive:
                m_Gl.BlendFunc(BlendingFactor.One, BlendingFactor.One);
                break;
        }
        // Without the test, OpenGL writes no depth either.
        Switch(EnableCap.DepthTest, pass.TestsDepth || pass.WritesDepth);
        // Always lets a pass write depth without being tested against it.
        m_Gl.DepthFunc(pass.TestsDepth ? DepthFunction.Lequal : DepthFunction.Always);
        m_Gl.DepthMask(pass.WritesDepth);
        m_Gl.ColorMask(pass.WritesColor, pass.WritesColor, pass.WritesColor, pass.WritesColor);
    }

    private void Switch(EnableCap capability, bool on)
    {
        if (on)
        {
            m_Gl.Enable(capability);
        }
        else
        {
            m_Gl.Disable(capability);
        }
    }
}
