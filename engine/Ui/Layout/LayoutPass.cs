/*
 * Walks each canvas's tree twice, parents before children, and lets the layout controllers on each
 * object set sizes and places. An inactive object ends the walk for its whole branch.
 */
namespace Engine.Ui;

/// <summary>Arranges widths from the top down, then heights, which may follow from them.</summary>
internal sealed class LayoutPass
{
    public void Run(IReadOnlyList<Canvas> canvases)
    {
        for (int i = 0; i < canvases.Count; i++)
        {
            Visit(canvases[i].Transform, Axis.Horizontal);
            Visit(canvases[i].Transform, Axis.Vertical);
        }
    }

    private static void Visit(Transform transform, Axis axis)
    {
        if (!transform.Owner.ActiveInHierarchy)
        {
            return;
        }

        if (transform is UiTransform { LayoutControllers: { } controllers })
        {
            // These run before the children are visited, because the children's own controllers
            // start from the sizes set here.
            foreach (ILayoutController controller in controllers)
            {
                controller.Arrange(axis);
            }
        }

        IReadOnlyList<Transform> children = transform.Children;
        for (int i = 0; i < children.Count; i++)
        {
            Visit(children[i], axis);
        }
    }
}
