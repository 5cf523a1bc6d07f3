namespace Engine;

/// <summary>The parts of a frame, in the order in which they run.</summary>
public enum LoopPhase : byte
{
    /// <summary>What the window has received, and the pointer events that follow from it.</summary>
    Input,
    Starts,
    Frame,

    /// <summary>Continuations of awaited work, and conditions that routines wait for.</summary>
    Continuations,
    Tweens,
    LateFrame,
    ImmediateGui,
    Layout,
    Cameras,
    OverlayUi,
    Present,
    Destructions,
}
