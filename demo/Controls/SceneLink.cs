using Engine;

namespace Demo;

/// <summary>Lets a button lead to another scene.</summary>
public sealed class SceneLink : Component
{
    /// <summary>Comes to nothing when this scene is left in another way meanwhile.</summary>
    public void Open(string scene) => StartRoutine(leaving => World.LoadScene(scene, leaving));
}
