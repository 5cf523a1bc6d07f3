namespace Engine.Ui;

/// <summary>Gives a scene its first selected object, and scripts a handle to change it.</summary>
public sealed class EventSystem : Component
{
    [Stored("firstSelected")]
    private SceneObject? m_FirstSelected;

    public SceneObject? FirstSelected { get => m_FirstSelected; set => m_FirstSelected = value; }

    public SceneObject? Selected => Loop.Ui.Selection.Selected;

    public void Select(SceneObject? target) => Loop.Ui.Selection.Select(target);

    protected override void OnStart()
    {
        if (Selected == null)
        {
            Select(m_FirstSelected);
        }
    }
}
