/*
 * Checks a CustomToggle whose effects show its state on other objects, and the grey look of
 * CustomImage. The scene text gives one toggle effects on the activity of two children, on colours
 * and on a sprite. Tests build it on a stage, switch the toggle and look at the results, partly
 * through small components on the child "Lamp" that act at the moment it is enabled. Those
 * components show the order of the effects and what happens if one of them destroys the toggle
 * midway.
 */
using CustomUi;
using Engine;
using Engine.Graphics;
using Engine.Tests.Ui;
using Engine.Ui;

namespace Ui.Tests.widgets;

public sealed class CustomToggleTests
{
    /// <summary>
    /// "None" leaves a target as it is, and a sprite change without "m_Selected" clears the sprite
    /// when the toggle is on. The colour entry for "Gone" comes before the one that matters, so it
    /// must not stop the rest once its graphic is destroyed.
    /// </summary>
    private const string Scene = """
        {
          "objects": [
            {
              "name": "Toggle",
              "components": [
                { "type": "UiTransform" },
                { "type": "CustomImage", "sprite": "shapes/round" },
                {
                  "type": "CustomToggle",
                  "m_NodeActiveChanges": [ { "m_Target": "./Mark", "m_Normal": "Show", "m_Selected": "None" },
                                           { "m_Target": "./Lamp", "m_Normal": "Hide", "m_Selected": "Show" } ],
                  "m_GraphicColorChanges": [ { "m_Graphic": "./Gone", "m_Selected": "#123456" },
                                             { "m_Graphic": ".", "m_Selected": "#ff0000" } ],
                  "m_ImageSpriteChanges": [ { "m_Image": ".", "m_Normal": "shapes/circle" } ]
                }
              ],
              "children": [
                { "name": "Mark", "active": false, "components": [ { "type": "UiTransform" } ] },
                { "name": "Lamp", "components": [ { "type": "UiTransform" }, { "type": "LookBack" } ] },
                { "name": "Gone", "components": [ { "type": "Image" } ] }
              ]
            }
          ]
        }
        """;

    [Fact]
    public void EffectsShowTheStateInTheirOrderBeforeAnyoneHears()
    {
        using var stage = new UiStage();
        SceneObject root = SceneFile.Parse(Scene, "toggle").Build(stage.Loop.World, stage.Canvas.Transform)[0];
        stage.Frame();
        CustomToggle toggle = root.GetComponent<CustomToggle>()!;
        CustomImage image = root.GetComponent<CustomImage>()!;
        SceneObject mark = root.Transform.Find("Mark")!.Owner, lamp = root.Transform.Find("Lamp")!.Owner;
        root.Transform.Find("Gone")!.Owner.DestroyNow();
        // The off state is applied without any click: Mark was stored inactive and is shown, Lamp
        // is hidden, and the circle has replaced the sprite stored in the image.
        Assert.Equal((Color.White, "circle", true, false), (image.Color, image.Sprite?.Name, mark.ActiveSelf, lamp.ActiveSelf));

        // Hidden by hand, so that Mark staying hidden after the click proves that "None" doesn't
        // touch it.
        mark.SetActive(false);
        string? heard = null;
        toggle.OnValueChanged.AddListener(
            isOn => heard = $"{isOn} {image.Color == Color.Parse("#ff0000")} {image.Sprite == null} {lamp.ActiveSelf}");
        stage.Click(100, 100);
        Assert.Equal("True True True True", heard);
        Assert.False(mark.ActiveSelf);

        // The lamp was lit last, when the rest had its new look.
        Assert.Equal("#ff0000, no sprite", lamp.GetComponent<LookBack>()!.Seen);

        // Enabling the toggle applies its current state again, which overwrites a colour set from
        // elsewhere.
        image.Color = Color.White;
        root.SetActive(false);
        root.SetActive(true);
        Assert.Equal(Color.Parse("#ff0000"), image.Color);
    }

    [Fact]
    public void AnEffectMayDestroyTheToggle()
    {
        using var stage = new UiStage();
        // Swaps the component on Lamp, so that showing Lamp destroys the toggle while its effects
        // are still being applied.
        string scene = Scene.Replace("LookBack", "EndsToggle");
        CustomToggle toggle =
            SceneFile.Parse(scene, "toggle").Build(stage.Loop.World, stage.Canvas.Transform)[0].GetComponent<CustomToggle>()!;
        stage.Frame();
        toggle.IsOn = true;
        Assert.True(toggle.IsDestroyed);
    }

    [Fact]
    public void KeysNeverLeadToAToggle()
    {
        using var stage = new UiStage();
        Button button = stage.Add<Image>("button", new Rect(0, 100, 50, 50)).Owner.AddComponent<Button>();
        CustomToggle toggle = stage.Add<CustomImage>("toggle", new Rect(0, 0, 50, 50)).Owner.AddComponent<CustomToggle>();
        stage.Frame();
        // The toggle is the only thing below the button, yet the search passes it by; the next
        // check shows that naming it explicitly doesn't help either.
        Assert.Null(button.FindNext(NavigationDirection.Down));
        (button.Navigation.Mode, button.Navigation.Down) = (NavigationMode.Explicit, toggle);
        Assert.Null(button.FindNext(NavigationDirection.Down));
    }

    [Fact]
    public void GreyIsSharedAndGivenBack()
    {
        using var stage = new UiStage();
        CustomImage[] images = [stage.Add<CustomImage>("a", new Rect(0, 0, 10, 10)), stage.Add<CustomImage>("b", new Rect(20, 0, 10, 10))];
        byte[] red = [255, 0, 0, 255];
        images[0].Sprite = new Sprite(new Texture2D(1, 1, TextureFormat.Rgba32, red));
        Array.ForEach(images, i => i.SetGrayState(true));
        stage.Frame();
        stage.Paint();
        Assert.Same(images[0].Material, images[1].Material);
        // Pure red becomes 0.299 * 255, about 76, which is 4c in each channel.
        Assert.Equal("#4c4c4c", stage.Pixel(5, 5));

        // The second image is reset through its base type, and that call must give back the
        // default material just the same.
        images[0].SetGrayState(false);
        ((Image)images[1]).SetGrayState(false);
        stage.Frame();
        stage.Paint();
        Assert.Equal(("#ff0000", CustomImage.UIDefaultMaterial), (stage.Pixel(5, 5), images[1].Material));
    }

    internal sealed class EndsToggle : Component
    {
        protected override void OnEnable()
        {
            // Lamp can also be enabled while the toggle is off, for instance when the scene is
            // built, and the toggle must survive that. IsOn is already true when the effects of
            // switching on run.
            if (Transform.Parent!.Owner.GetComponent<CustomToggle>()!.IsOn)
            {
                Transform.Parent.Owner.DestroyNow();
            }
        }
    }

    /// <summary>Notes what the toggle looked like when it was shown.</summary>
    internal sealed class LookBack : Component
    {
        public string? Seen { get; private set; }

        protected override void OnEnable()
        {
            CustomImage image = Transform.Parent!.Owner.GetComponent<CustomImage>()!;
            Seen = (image.Color == Color.Parse("#ff0000") ? "#ff0000" : "other") + (image.Sprite == null ? ", no sprite" : ", sprite");
        }
    }
}
