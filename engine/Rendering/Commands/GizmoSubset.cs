/*
 * Names two gizmo groups; a command can carry one as its Number.
 */
namespace Engine.Rendering;

public enum GizmoSubset
{
    BeforeImageEffects,
    AfterImageEffects,
}
