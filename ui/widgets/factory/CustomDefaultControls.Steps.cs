/*
 * Supplies the sizes, colours and small layout steps from which the builders put controls
 * together. CreateUIElementRoot makes a parentless object of a given size, CreateUIObject one that
 * hangs below a parent and takes its layer, and both get their object from the factory. The
 * styling and layout extensions set one aspect and return the same object, so that calls can be
 * chained; where two write the same property, the later one wins. Inside this class the nested
 * Resources struct hides the engine type of that name.
 */
using System.Numerics;
using Engine;
using Engine.Graphics;
using Engine.Ui;

namespace CustomUi;

// The measures and steps that the builders share.
public static partial class CustomDefaultControls
{
    private const float kWidth = 160;
    private const float kThickHeight = 30;
    private const float kThinHeight = 20;
    private const float kScrollbarSpacing = -3;

    private static readonly IFactoryControls m_CurrentFactory = DefaultRuntimeFactory.Default;
    private static readonly Vector2 s_ThickElementSize = new(kWidth, kThickHeight);
    private static readonly Vector2 s_ThinElementSize = new(kWidth, kThinHeight);
    private static readonly Vector2 s_ImageElementSize = new(100, 100);
    private static readonly Color s_DefaultSelectableColor = new(1, 1, 1, 1);
    private static readonly Color s_PanelColor = new(1, 1, 1, 0.392f);
    /// <summary>
    /// 50 / 255 is about 0.196, a dark grey at full opacity.
    /// </summary>
    private static readonly Color s_TextColor = new(50 / 255f, 50 / 255f, 50 / 255f, 1);
    private static readonly Color s_ItemColor = new(245 / 255f, 245 / 255f, 245 / 255f, 1);

    public interface IFactoryControls
    {
        SceneObject CreateSceneObject(string name, params Type[] components);
    }

    public static IFactoryControls factory => m_CurrentFactory;

    private static SceneObject CreateUIElementRoot(string name, Vector2 size, params Type[] components) =>
        factory.CreateSceneObject(name, components).Size(size.X, size.Y);

    private static SceneObject CreateUIObject(string name, SceneObject parent, params Type[] components)
    {
        SceneObject child = factory.CreateSceneObject(name, components);
        SetParentAndAlign(child, parent);
        return child;
    }

    private static void SetParentAndAlign(SceneObject child, SceneObject parent)
    {
        // The child keeps its local values, now read against the new parent.
        child.Transform.SetParent(parent.Transform, keepWorldPlacement: false);
        // The layer goes to the whole subtree, as the child may already be a finished control: a
        // scrollbar arrives with its sliding area and handle.
        SetLayerRecursively(child, parent.Layer);
    }

    private static void SetLayerRecursively(SceneObject obj, int layer)
    {
        obj.Layer = layer;
        foreach (Transform child in obj.Transform.Children)
        {
            SetLayerRecursively(child.Owner, layer);
        }
    }

    private static void SetDefaultTextValues(Text label) => label.Color = s_TextColor;

    /// <summary>
    /// The caller must know that the component is there: a missing one comes back as null and fails
    /// only where it is used.
    /// </summary>
    private static T Get<T>(this SceneObject obj) where T : Component => obj.GetComponent<T>()!;

    private static UiTransform Rect(this SceneObject obj) => (UiTransform)obj.Transform;

    private static SceneObject Anchors(this SceneObject obj, float minX, float minY, float maxX, float maxY)
    {
        // Anchors are fractions of the parent: y from 0.25 to 0.75 spans the middle half of its
        // height.
        obj.Rect().AnchorMin = new Vector2(minX, minY);
        obj.Rect().AnchorMax = new Vector2(maxX, maxY);
        return obj;
    }

    private static SceneObject Offsets(this SceneObject obj, float minX, float minY, float maxX, float maxY)
    {
        obj.Rect().OffsetMin = new Vector2(minX, minY);
        obj.Rect().OffsetMax = new Vector2(maxX, maxY);
        return obj;
    }

    private static SceneObject Pivot(this SceneObject obj, float x, float y)
    {
        obj.Rect().Pivot = new Vector2(x, y);
        return obj;
    }

    private static SceneObject Position(this SceneObject obj, float x, float y)
    {
        obj.Rect().AnchoredPosition = new Vector2(x, y);
        return obj;
    }

    /// <summary>Beyond what the anchors span.</summary>
    private static SceneObject Size(this SceneObject obj, float width, float height)
    {
        // Between anchors (0, 0) and (1, 1), a width of -20 makes the object 20 units narrower
        // than its parent, and 0 makes it equal.
        obj.Rect().SizeDelta = new Vector2(width, height);
        return obj;
    }

    private static SceneObject Picture(this SceneObject obj, Sprite? sprite, Color? color = null)
    {
        Image image = obj.Get<Image>();
        image.Sprite = sprite;
        // Without a colour the image turns opaque white, replacing any earlier tint.
        image.Color = color ?? s_DefaultSelectableColor;
        return obj;
    }

    private static SceneObject Sliced(this SceneObject obj, Sprite? sprite, Color? color = null)
    {
        obj.Get<Image>().Type = ImageType.Sliced;
        return obj.Picture(sprite, color);
    }

    private static SceneObject Label(this SceneObject obj, string text, TextAlign alignment = TextAlign.UpperLeft)
    {
        Text label = obj.Get<Text>();
        label.Text = text;
        label.Alignment = alignment;
        // Overwrites the text's colour, so a builder that wants another must set it after this
        // call, as CreateInputField does for its placeholder.
        SetDefaultTextValues(label);
        return obj;
    }

    /// <summary>The sprites that controls are made of; any may be missing.</summary>
    public struct Resources
    {
        public Sprite? standard;
        public Sprite? background;
        public Sprite? inputField;
        public Sprite? knob;
        public Sprite? checkmark;
        public Sprite? dropdown;
        public Sprite? mask;
    }

    public class DefaultRuntimeFactory : IFactoryControls
    {
        public static readonly IFactoryControls Default = new DefaultRuntimeFactory();

        public SceneObject CreateSceneObject(string name, params Type[] components) => new(name, components);
    }
}
