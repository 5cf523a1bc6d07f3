/*
 * Checks that scene text becomes live objects with every field filled, that a clone gets its own
 * data, and that faulty text is refused with the place of the fault. The tests parse JSON with
 * SceneFile.Parse, build it into the world of the loop and look at the result. Keeper, Note, Pair
 * and Order exist for these tests: the text names them and their members, so renaming one here
 * means changing the JSON too.
 */
using System.Numerics;

namespace Engine.Tests.Scene;

public sealed class StoredFieldTests : IDisposable
{
    /// <summary>
    /// Shows the ways to write a reference: "Root/Child" is a path from a root, "./Child" starts at
    /// the component's own object, "." is that object itself, "#Other" finds an object by name, and
    /// ":Keeper" after any of these picks a component on it.
    /// </summary>
    private const string SceneText = """
        {
          "objects": [
            {
              "name": "Root",
              "components": [
                {
                  "type": "Keeper", "m_Inherited": 7, "m_Color": "#ff000080", "m_Place": [ 1, 2 ], "m_Order": "Second", "m_Maybe": 1.5,
                  "m_Note": { "text": "top", "who": "Root/Child", "below": [ { "text": "low", "who": "#Other" } ] },
                  "m_Named": { "a": "./Child", "b": null }, "m_Pairs": [ { "key": 1, "to": "Root/Child:Keeper" }, { "key": 2 } ],
                  "m_Changed": { "calls": [
                    { "target": "./Child:Keeper", "method": "Hear", "argument": "own" },
                    { "target": "#Other", "method": "SetActive" } ] }
                },
                { "type": "Keeper", "m_Inherited": 8, "m_Twin": "." }
              ],
              "children": [ { "name": "Child", "components": [ { "type": "Keeper" } ] } ]
            },
            { "name": "Other" }
          ]
        }
        """;

    private readonly GameLoop m_Loop = new();

    public void Dispose() => m_Loop.Dispose();

    [Fact]
    public void EveryKindOfFieldIsReadAndACloneHasItsOwn()
    {
        SceneFile.Parse(SceneText, "test").Build(m_Loop.World);
        SceneObject root = m_Loop.World.Find("Root")!;
        SceneObject other = m_Loop.World.Find("Other")!;
        Keeper original = root.GetComponent<Keeper>()!;
        // Only calls stored in the text go over to a clone. If this listener went too, the Invoke
        // on the clone below would throw.
        original.Changed.AddListener(_ => throw new InvalidOperationException("A clone starts without listeners."));
        SceneObject copy = root.Clone();
        // Original and copy pass the same assertions, but child differs between them: references
        // into the copied tree must point into the copy, while those to Other, which lies outside,
        // stay on the one object.
        foreach (SceneObject top in (SceneObject[])[root, copy])
        {
            Keeper[] keepers = [.. top.GetComponents<Keeper>()];
            SceneObject child = top.Transform.Find("Child")!.Owner;
            Keeper keeper = keepers[0];
            // The alpha byte 80 is 128 in decimal, hence 128 / 255. The text gives two numbers for
            // the place, and z becomes 0.
            Assert.Equal(
                (7, new Color(1, 0, 0, 128 / 255f), new Vector3(1, 2, 0), Order.Second, 1.5f),
                (keeper.Inherited, keeper.Color, keeper.Place, keeper.Order, keeper.Maybe));
            Assert.Equal(("top", "low"), (keeper.Note.Text, keeper.Note.Below.Single().Text));
            Assert.Equal((child, other), (keeper.Note.Who, keeper.Note.Below.Single().Who));
            Assert.Equal((child, null), (keeper.Named["a"], keeper.Named["b"]));
            // The second pair names no "to", so its reference is null.
            Assert.Equal([(1, child.GetComponent<Keeper>()), (2, null)], keeper.Pairs.Select(p => (p.Key, p.To)));
            // The second Keeper names "." and gets the first Keeper on that object, not itself.
            Assert.Equal((8, keeper), (keepers[1].Inherited, keepers[1].Twin));
        }

        Keeper cloned = copy.GetComponent<Keeper>()!;
        Assert.NotSame(original.Note, cloned.Note);
        Assert.NotSame(original.Named, cloned.Named);
        // The call with an argument in the text passes "own" to Hear; the one without passes on
        // the event's own value, so Other gets SetActive(false). That only the copy's child has
        // heard anything shows that the target was moved to the copy.
        cloned.Changed.Invoke(false);
        Assert.False(other.ActiveSelf);
        Assert.Equal("own", copy.Transform.Find("Child")!.GetComponent<Keeper>()!.Heard);
        Assert.Null(root.Transform.Find("Child")!.GetComponent<Keeper>()!.Heard);
    }

    [Fact]
    public void APlaceNamedBeforeTheComponentThatReplacesItIsKept()
    {
        // The scale is given under Transform, before the Image is listed, and has to hold after
        // the Image is added, in the built object and in its clone.
        const string Text = """
            { "objects": [{ "name": "A", "components": [{ "type": "Transform", "scale": [ 2, 2, 2 ] }, { "type": "Image" }] }] }
            """;
        SceneObject made = SceneFile.Parse(Text, "test").Build(m_Loop.World).Single();
        Assert.Equal(new Vector3(2), made.Transform.LocalScale);
        Assert.Equal(new Vector3(2), made.Clone().Transform.LocalScale);
    }

    [Fact]
    public void WhatLookedAtPlacesBeforeTheFieldsWereSetSeesTheNewOnes()
    {
        // Reading the matrix on every change makes anything cached be worked out while fields are
        // still being set. B has no place of its own, so a stale matrix would leave it at the
        // origin instead of at (1, 2, 3).
        m_Loop.World.TransformChanged += static t => _ = t.LocalToWorld;
        const string Text = """
            { "objects": [{ "name": "A", "components": [{ "type": "Transform", "position": [ 1, 2, 3 ] }],
              "children": [{ "name": "B" }] }] }
            """;
        SceneObject made = SceneFile.Parse(Text, "test").Build(m_Loop.World).Single();
        Assert.Equal(new Vector3(1, 2, 3), made.Transform.Find("B")!.Position);
        Assert.Equal(new Vector3(1, 2, 3), made.Clone().Transform.Find("B")!.Position);
    }

    /// <summary>
    /// Each row pairs a text with a part of the message expected for it. Places are JSON paths
    /// counted from 0: of the two notes in "below", the empty one is fine and the second has the
    /// unknown key, so the path ends in below[1].
    /// </summary>
    [Theory]
    [InlineData("""{ "objects": [{ "name": 5 }] }""", "$.objects[0].name: \"name\" can't be read as String.")]
    [InlineData("""{ "objects": [{ "name": "A", "active": "yes" }] }""", "$.objects[0].active")]
    [InlineData("""{ "objects": [{ "name": "A", "name": "B" }] }""", "name")]
    [InlineData("""{ "objects": [{ "name": "A", "components": [{ "type": 1 }] }] }""", "$.objects[0].components[0].type")]
    [InlineData(
        """{ "objects": [{ "name": "A", "components": [{ "type": "Keeper", "enabled": 1 }] }] }""",
        "$.objects[0].components[0].enabled")]
    [InlineData(
        """{ "objects": [{ "name": "A", "components": [{ "type": "Keeper", "m_Order": "Third" }] }] }""",
        "$.objects[0].components[0].m_Order")]
    [InlineData(
        """{ "objects": [{ "name": "A", "components": [{ "type": "Keeper", "m_Note": { "below": [ {}, { "txt": "" } ] } }] }] }""",
        "$.objects[0].components[0].m_Note.below[1]: Note has no field \"txt\"")]
    [InlineData(
        """{ "objects": [{ "name": "A", "components": [{ "type": "Keeper", "m_Note": { "who": { "type": "Sprite" } } }] }] }""",
        "$.objects[0].components[0].m_Note.who")]
    [InlineData(
        """{ "objects": [{ "name": "A", "components": [{ "type": "Keeper", "m_Twin": "#B" }] }, { "name": "B" }, { "name": "B" }] }""",
        "2 objects are named \"B\"")]
    [InlineData(
        """{ "objects": [{ "name": "A", "components": [{ "type": "Image", "sprite": "no/such" }] }] }""",
        "$.objects[0].components[0].sprite")]
    [InlineData(
        """{ "objects": [{ "name": "A", "components": [{ "type": "Recorder", "m_Lable": "x" }] }] }""",
        "$.objects[0].components[0]: Recorder has no field \"m_Lable\"")]
    [InlineData("""{ "objects": [{ "name": "A", "components": [{ "type": "Nothing" }] }] }""", "There is no type \"Nothing\"")]
    [InlineData(
        """{ "objects": [{ "name": "A", "components": [{ "type": "Recorder", "m_Friend": "B" }] }] }""",
        "$.objects[0].components[0].m_Friend: \"m_Friend\" can't be read as Recorder. There is no Recorder \"B\".")]
    [InlineData("""{ "objects": [{ "name": "A", "colour": 1 }] }""", "Scene objects have no \"colour\"")]
    [InlineData("""
        { "objects": [{ "name": "A", "components": [{ "type": "Button",
          "onClick": { "calls": [{ "target": ".", "method": "Destory" }] } }] }] }
        """, "$.objects[0].components[0].onClick: \"onClick\" can't be read as ClickEvent. A (SceneObject) has no method \"Destory\"")]
    [InlineData("""
        { "objects": [{ "name": "A", "components": [{ "type": "Button",
          "onClick": { "calls": [{ "target": ".", "method": "SetActive" }] } }] }] }
        """, "has no method \"SetActive\" that this event could call")]
    [InlineData("""{ "objects": [""", "test: ")]
    [InlineData("""{ "Objects": [{ "name": "A" }] }""", "$: A scene has no \"Objects\"")]
    public void AnErrorInASceneFileNamesItsPlaceAndLeavesNothingBehind(string text, string message)
    {
        // Parse and Build share the lambda, so a row may fail in either: broken JSON can't get
        // past parsing, while a reference such as "#B" needs the objects.
        FormatException error = Assert.Throws<FormatException>(() => SceneFile.Parse(text, "test").Build(m_Loop.World));
        Assert.StartsWith("test", error.Message);
        Assert.Contains(message, error.Message);
        // A failure halfway must also take back the objects that were already made.
        Assert.Empty(m_Loop.World.Roots);
    }
}

/// <summary>
/// Stored by member name: "Second" can be read, "Third" is an error.
/// </summary>
public enum Order
{
    First,
    Second,
}

public abstract class KeeperBase : Component
{
    /// <summary>
    /// Private and declared in a base class, so filling a Keeper has to look beyond its own and its
    /// public fields. Without a name in the attribute, the key is the field's name.
    /// </summary>
    [Stored]
    private int m_Inherited;

    public int Inherited => m_Inherited;
}

/// <summary>Has a field of every kind.</summary>
public sealed class Keeper : KeeperBase
{
    [Stored("m_Color")]
    public Color Color;

    [Stored("m_Place")]
    public Vector3 Place;

    [Stored("m_Order")]
    public Order Order;

    [Stored("m_Maybe")]
    public float? Maybe;

    /// <summary>
    /// A clone must get a Note of its own; sharing the instance would let a change to one object
    /// show in the other.
    /// </summary>
    [Stored("m_Note")]
    public Note Note = new();

    [Stored("m_Named")]
    public Dictionary<string, SceneObject?> Named = [];

    [Stored("m_Pairs")]
    public List<Pair> Pairs = [];

    [Stored("m_Twin")]
    public Keeper? Twin;

    [Stored("m_Changed")]
    public EngineEvent<bool> Changed = new();

    public string? Heard { get; private set; }

    /// <summary>
    /// Called by its name in the scene text, with the argument from there.
    /// </summary>
    public void Hear(string text) => Heard = text;
}

/// <summary>
/// Holds a list of its own kind, so reading, cloning and redirecting references all have to
/// recurse.
/// </summary>
[Storable]
public sealed class Note
{
    [Stored("text")]
    public string Text = "";

    [Stored("who")]
    public SceneObject? Who;

    [Stored("below")]
    public List<Note> Below = [];
}

/// <summary>
/// A struct, so an element taken from the list is a copy: a reference redirected in a clone is lost
/// unless the changed copy is put back.
/// </summary>
[Storable]
public struct Pair
{
    [Stored("key")]
    public int Key;

    [Stored("to")]
    public Keeper? To;
}
