/*
 * Replays one recorded command per call on a graphics device, picking the device call by the
 * command's kind and casting its untyped members back to what CommandBuffer stored. Targets and
 * globals set by one command serve the draws after it, so a list must be played in recorded order.
 */
using System.Numerics;
using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Turns recorded commands into calls of the graphics device.</summary>
internal static class CommandPlayer
{
    public static void Play(in RenderCommand command, GraphicsDevice device)
    {
        Vector4 vector = command.Vector;
        // Sample markers and DrawGizmos have no case, so they pass without a device call.
        switch (command.Kind)
        {
            case RenderCommandKind.SetTarget:
                // Null survives both casts, as a null colour stands for the screen. Load and Store
                // are not passed on.
                device.SetTarget((RenderTexture?)command.Subject, (RenderTexture?)command.Object);
                break;
            case RenderCommandKind.SetViewport:
                device.SetViewport(new Rect(vector.X, vector.Y, vector.Z, vector.W));
                break;
            case RenderCommandKind.Clear:
                device.Clear((ClearFlags)command.Number, new Color(vector.X, vector.Y, vector.Z, vector.W));
                break;
            case RenderCommandKind.SetVector:
                device.Globals.SetVector(command.Number, vector);
                break;
            case RenderCommandKind.SetMatrix:
                device.Globals.SetMatrix(command.Number, command.Matrix);
                break;
            case RenderCommandKind.SetTexture:
                device.Globals.SetTexture(command.Number, (Texture?)command.Subject);
                break;
            case RenderCommandKind.DrawRenderers:
                device.Draw(((RendererList)command.Subject!).Calls);
                break;
            case RenderCommandKind.DrawMesh:
                var material = (Material)command.Object!;
                // Number is a pass index here; one outside the shader's passes fails now, during
                // playback, not when DrawMesh records it.
                var call = new DrawCall((Mesh)command.Subject!, 0, material, material.Shader.Passes[command.Number], null);
                device.Draw([call with { ObjectToWorld = command.Matrix }]);
                break;
            case RenderCommandKind.CopyTexture:
                device.Copy((RenderTexture?)command.Subject, (RenderTexture?)command.Object);
                break;
        }
    }
}
