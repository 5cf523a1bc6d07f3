using System.Numerics;

namespace Engine.Ui;

public enum Axis : byte
{
    Horizontal,
    Vertical,
}

/// <summary>What knows how much room its content wants.</summary>
public interface ILayoutSize
{
    /// <summary>In units. The height may depend on the width that the object has by then.</summary>
    float PreferredSize(Axis axis);
}

/// <summary>What decides on the size or place of its own rectangle or of those below it.</summary>
internal interface ILayoutController
{
    void Arrange(Axis axis);
}

internal static class LayoutSizes
{
    public static float Along(this Vector2 size, Axis axis) => axis == Axis.Horizontal ? size.X : size.Y;

    public static Vector2 With(this Vector2 size, Axis axis, float value) =>
        axis == Axis.Horizontal ? size with { X = value } : size with { Y = value };

    /// <summary>A layout hint counts before what the content wants.</summary>
    public static float PreferredSize(this UiTransform transform, Axis axis)
    {
        float preferred = 0;
        IReadOnlyList<Component> components = transform.Owner.Components;
        for (int i = 0; i < components.Count; i++)
        {
            if (!components[i].Enabled)
            {
                continue;
            }

            if (components[i] is LayoutHint hint && hint.PreferredSize(axis) is >= 0 and var wanted)
            {
                return wanted;
            }

            if (components[i] is ILayoutSize content)
            {
                preferred = Math.Max(preferred, content.PreferredSize(axis));
            }
        }

        return preferred;
    }
}
