using Engine;
using Engine.Ui;

namespace CustomUi;

public static class Extensions
{
    /// <summary>Replaces the image's material: grey, or the usual one.</summary>
    public static void SetGrayState(this Image? image, bool bActive)
    {
        if (image.IsAlive())
        {
            image.Material = bActive ? CustomImage.UISpriteGrayMaterial : CustomImage.UIDefaultMaterial;
        }
    }
}
