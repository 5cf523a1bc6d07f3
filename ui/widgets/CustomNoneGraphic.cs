using Engine.Ui;

namespace CustomUi;

/// <summary>Draws nothing, but takes the pointer in its rectangle: what lies behind it doesn't get it.</summary>
public class CustomNoneGraphic : Graphic
{
    // It always looks the same, so nothing has to be painted again for it.
    public override void SetMaterialDirty()
    {
    }

    public override void SetVerticesDirty()
    {
    }

    protected override void OnPopulateMesh(UiMesh mesh) => mesh.Clear();
}
