using CustomUi;
using Engine;
using Engine.Graphics;
using Engine.Ui;
using Theme;

namespace Demo;

/// <summary>A button of the test screens. It makes its own face and label, and a ring shows when it has the keyboard.</summary>
[Requires(typeof(Image))]
public sealed class DemoButton : CustomButton
{
    private const float RingWidth = 2.5f;

    /// <summary>None for a button that has a label in the scene.</summary>
    [Stored]
    private string? m_Label;

    [Stored]
    private Look m_Look;

    private enum Look : byte
    {
        Plain,

        /// <summary>For an operation that does nothing on this platform.</summary>
        Idle,

        /// <summary>Leads to another panel.</summary>
        Link,

        /// <summary>The tab of the screen that is shown.</summary>
        Current,
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        Shape(GetComponent<Image>()!, Color.White);
        Colors.Normal = Palette.Sky.WithAlpha(0);
        Colors.Hovered = Palette.Sky.WithAlpha(0.35f);
        Colors.Selected = Colors.Pressed = Palette.Sky;
        Transition = Transition.ColorTint;
        Navigation.Mode = NavigationMode.Automatic;

        (Color faceColor, Color textColor) = m_Look switch
        {
            Look.Idle => (Palette.Sand, Palette.Muted),
            Look.Link => (Palette.Mist, Palette.Ink),
            Look.Current => (Palette.Ink, Palette.Card),
            _ => (Palette.Card, Palette.Ink),
        };
        Image face = AddLayer<Image>("Face");
        Shape(face, faceColor);
        face.Transform.SiblingIndex = 0;
        if (m_Label != null)
        {
            Text label = AddLayer<Text>("Label");
            (label.Text, label.Color, label.FontSize, label.Alignment) = (m_Label, textColor, TypeScale.Caption, TextAlign.MiddleCenter);
        }
    }

    private static void Shape(Image image, Color color) =>
        (image.Sprite, image.Type, image.Color) = (Resources.Load<Sprite>("shapes/pill"), ImageType.Sliced, color);

    private T AddLayer<T>(string name) where T : Graphic
    {
        T layer = new SceneObject(name).AddComponent<T>();
        layer.Transform.SetParent(Transform, keepWorldPlacement: false);
        layer.UiTransform.Fill(RingWidth, RingWidth, RingWidth, RingWidth);
        layer.RaycastTarget = false;
        return layer;
    }
}
