/*
 * Copies an object tree in two passes. CopyObjects first makes inactive counterparts of all
 * objects and components and notes each pair in a map; then StoredCopier copies the fields, using
 * the map to point references into the copy. The map must be complete by then, as a field may
 * refer to something further down the tree. Parenting and activation come last.
 */
namespace Engine;

internal static class SceneCloner
{
    public static SceneObject Clone(SceneObject original, Transform? parent)
    {
        original.Transform.ThrowIfGone();
        parent?.ThrowIfGone();
        var map = new Dictionary<EngineObject, EngineObject>();
        SceneObject copy = CopyObjects(original, original.World, map);
        var copier = new StoredCopier(map);
        foreach ((EngineObject from, EngineObject to) in map)
        {
            if (from is Component component)
            {
                copier.Copy(component, to);
                ((Component)to).Enabled = component.Enabled;
            }
        }

        copy.Transform.MarkChanged();
        if (parent != null)
        {
            copy.Transform.SetParent(parent, keepWorldPlacement: false);
        }

        copy.SetActive(original.ActiveSelf);
        return copy;
    }

    // The copy's top stays inactive until every field is in place.
    private static SceneObject CopyObjects(SceneObject original, World world, Dictionary<EngineObject, EngineObject> map)
    {
        var copy = new SceneObject(world, original.Name, active: false, original.Origin) { Layer = original.Layer };
        map.Add(original, copy);
        foreach (Component component in original.Components)
        {
            // A required component may have been added already; two components of one type are matched by their order.
            Type type = component.GetType();
            // Counts the earlier components of the same type: in A, B, A the second A has place 1,
            // and is attached if the copy has only one A so far.
            int place = original.Components.TakeWhile(c => c != component).Count(c => c.GetType() == type);
            map.Add(component, copy.Components.Where(c => c.GetType() == type).ElementAtOrDefault(place) ?? copy.Attach(type));
        }

        foreach (Transform child in original.Transform.Children)
        {
            SceneObject below = CopyObjects(child.Owner, world, map);
            // Parented before its switch is set: under the inactive top, switching it on runs no
            // step yet.
            below.Transform.SetParent(copy.Transform, keepWorldPlacement: false);
            below.SetActive(child.Owner.ActiveSelf);
        }

        return copy;
    }
}
