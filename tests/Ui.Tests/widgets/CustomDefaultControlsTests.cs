/*
 * Checks the ready-made control hierarchies of CustomDefaultControls, first by their stored form
 * and then by using two of them. Dump walks a hierarchy and writes one line per object and
 * component, with Differences adding the stored fields that differ from a new component and Show
 * turning values into text. The result of all builders is compared line by line with a text file
 * beside the tests. The drop-down list and the scroll view are then placed on the stage's canvas
 * and driven by keys, clicks and frames.
 */
using System.Globalization;
using System.Reflection;
using CustomUi;
using Engine;
using Engine.Graphics;
using Engine.Input;
using Engine.Tests.Ui;
using Engine.Ui;
using static CustomUi.CustomDefaultControls;

namespace Ui.Tests.widgets;

public sealed class CustomDefaultControlsTests : IDisposable
{
    /// <summary>
    /// The order here is the order of the hierarchies in the stored text, so moving an entry
    /// changes the comparison.
    /// </summary>
    private static readonly Func<CustomDefaultControls.Resources, SceneObject>[] s_Builders =
    [
        CreatePanel, CreateButton, CreateText, CreateImage, CreateRawImage, CreateSlider,
        CreateScrollbar, CreateToggle, CreateInputField, CreateDropdown, CreateScrollView, CreateHorizontalTabGroup,
    ];

    private readonly UiStage m_Stage = new();
    private readonly ConsoleLog m_Log = new();

    public void Dispose()
    {
        m_Log.Dispose();
        m_Stage.Dispose();
    }

    [Fact]
    public void TheTwelveHierarchiesAreAsStored()
    {
        var texture = new Texture2D(1, 1, TextureFormat.Rgba32, new byte[4]);
        // Show writes a sprite by its name, so a different name for each one reveals a sprite that
        // ends up in the wrong place.
        Sprite Named(string name) => new(texture) { Name = name };
        var sprites = new CustomDefaultControls.Resources
        {
            standard = Named("standard"),
            background = Named("background"),
            inputField = Named("inputField"),
            knob = Named("knob"),
            checkmark = Named("checkmark"),
            dropdown = Named("dropdown"),
            mask = Named("mask"),
        };

        SceneObject[] roots = [.. s_Builders.Select(build => build(sprites))];
        string[] dump = [.. roots.SelectMany(root => Dump(root, ""))];
        Assert.Equal(File.ReadAllLines(Path.Combine(AppContext.BaseDirectory, "widgets/DefaultControls.txt")), dump);
        Assert.All(roots, root => Assert.Equal((null, 0), (root.Transform.Parent, root.Layer)));
        // Without any sprites each builder must still make the same objects and components, so the
        // number of lines stays equal.
        Assert.Equal(dump.Length, s_Builders.Sum(build => Dump(build(default), "").Count()));
        Assert.Empty(m_Log.Take());
    }

    [Fact]
    public void KeysChooseAnOptionOfADropDownList()
    {
        CustomDropdown dropdown = CreateDropdown(default).GetComponent<CustomDropdown>()!;
        dropdown.Transform.SetParent(m_Stage.Canvas.Transform, keepWorldPlacement: false);
        dropdown.UiTransform.AnchoredPosition = new(0, 80);
        // Three options are there already, so the added texts 3 to 22 equal their own indexes.
        dropdown.Options.AddRange(Enumerable.Range(3, 20).Select(i => $"{i}"));
        dropdown.OnValueChanged.AddListener(value => m_Log.Add($"{value}"));
        m_Stage.Click(100, 180);
        // Up at the first option stays there, so two steps down reach index 2, which Enter
        // chooses.
        Type(Key.Up, Key.Down, Key.Down, Key.Enter);
        Assert.Equal(("Option C", false), (dropdown.CaptionText!.Text, dropdown.IsOpen));

        // What is only marked isn't chosen; it is brought into sight.
        Type(Key.Space, Key.End, Key.Down, Key.Up);
        // End marks 22, Down can't go further and Up goes back to 21. A hit at the middle of the
        // marked item must find that very item, which fails if it lies scrolled out of view.
        Toggle marked = Assert.Single(m_Stage.Loop.World.FindAll<Toggle>(), item => item.IsOn);
        Assert.Equal("Item 21: 21", m_Stage.Loop.Ui.Hit(marked.UiTransform.ScreenCenter)?.Transform.Parent?.Name);
        Type(Key.Escape);
        // Escape closes the list and keeps the value chosen before.
        Assert.Equal((2, false), (dropdown.Value, dropdown.IsOpen));

        // The keys stay with it after the mouse was on its scroll bar, and on an item.
        Type(Key.Enter);
        m_Stage.Click(170, 60);
        // Down moves from 2 to 3 and Enter chooses it; the second Enter opens the list again and
        // Home brings its top into view, so the click below lands on item 1. From there Enter, Up
        // and Enter choose 0.
        Type(Key.Down, Key.Enter, Key.Enter, Key.Home);
        m_Stage.Click(100, 130);
        Type(Key.Enter, Key.Up, Key.Enter);
        Assert.Equal(["2", "3", "1", "0"], m_Log.Take());
    }

    [Fact]
    public void TheBarsOfAScrollViewAreAsLongAsItsViewport()
    {
        CustomScrollRect view = CreateScrollView(default).GetComponent<CustomScrollRect>()!;
        view.Transform.SetParent(m_Stage.Canvas.Transform, keepWorldPlacement: false);
        UiTransform across = view.HorizontalScrollbar!.UiTransform, upright = view.VerticalScrollbar!.UiTransform;
        view.Content!.SizeDelta = new(100, 300);
        m_Stage.Frame();
        // Each bar is 17 short of 200 to leave the corner free: the lower one spans 0 to 183 with
        // its middle at 91.5, the upright one 17 to 200 with its middle at 108.5.
        Assert.Equal((183, 91.5f, 183, 108.5f), (across.Size.X, across.ScreenCenter.X, upright.Size.Y, upright.ScreenCenter.Y));

        // With no extra width there is nothing to scroll across, so the lower bar goes and the
        // upright one takes the full height.
        view.Content.SizeDelta = new(0, 300);
        m_Stage.Frame();
        Assert.Equal((false, 200, 100), (across.Owner.ActiveSelf, upright.Size.Y, upright.ScreenCenter.Y));
    }

    private void Type(params Key[] keys) => Array.ForEach(keys, key => m_Stage.Send(InputEvent.KeyDown(key), InputEvent.KeyUp(key)));

    /// <summary>A line for each object, and for each component one with the stored fields that a new one has otherwise.</summary>
    private static IEnumerable<string> Dump(SceneObject obj, string indent)
    {
        yield return $"{indent}\"{obj.Name}\"{(obj.ActiveSelf ? "" : " inactive")}";
        foreach (Component component in obj.Components.Where(c => c is not UiRenderer))
        {
            // The new component supplies the default values; this needs a constructor without
            // parameters.
            object fresh = Activator.CreateInstance(component.GetType())!;
            yield return $"{indent}  - {component.GetType().Name}{Differences(component, fresh, component.GetType())}";
        }

        foreach (string line in obj.Transform.Children.SelectMany(child => Dump(child.Owner, indent + "    ")))
        {
            yield return line;
        }
    }

    /// <summary>
    /// Climbs to the base types first, because reflection doesn't return the private fields of a
    /// base class from a derived type. Values are compared by the text of Show, so a difference
    /// that Show doesn't write goes unseen.
    /// </summary>
    private static string Differences(object built, object fresh, Type? type) => type == null ? "" :
        Differences(built, fresh, type.BaseType) + string.Concat(
            from field in type.GetFields(BindingFlags.Instance | BindingFlags.NonPublic | BindingFlags.DeclaredOnly)
            let stored = field.GetCustomAttribute<StoredAttribute>()
            where stored != null
            let value = Show(field.GetValue(built))
            where value != Show(field.GetValue(fresh))
            select $" {stored.Name ?? field.Name}={value}");

    /// <summary>
    /// A null reaches the last arm and gives nothing, while an empty string gives two quotes, so
    /// the two stay distinct. Numbers there are written in the invariant culture to match the
    /// stored file on any machine.
    /// </summary>
    private static string Show(object? value) => value switch
    {
        string text => $"\"{text}\"",
        List<string> texts => string.Join("|", texts),
        EngineObject named => $"[{named.Name}]",
        Color color => FormattableString.Invariant($"({color.R}, {color.G}, {color.B}, {color.A})"),
        Navigation navigation => $"{navigation.Mode}",
        StateColors colors => $"{(colors.Normal, colors.Hovered, colors.Pressed, colors.Selected, colors.Disabled)}",
        _ => string.Create(CultureInfo.InvariantCulture, $"{value}"),
    };
}
