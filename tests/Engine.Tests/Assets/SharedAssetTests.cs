/*
 * Loads assets from a packed catalog and from plain packaged files, and checks which source wins,
 * who holds an asset and when it is destroyed. The constructor writes two trees: "app" is the
 * registered resource folder, and "catalog" is the source that Pack turns into app/catalog.json
 * and its bundles. A test adds its own catalog files before Pack, then starts loads and drives
 * them to their end with Wait, since they advance with the game loop. Note counts its reads in the
 * static s_Reads, which the constructor resets for each test.
 */
using System.Numerics;
using Engine.Assets;
using Engine.Graphics;
using Engine.Ui;
using SkiaSharp;

namespace Engine.Tests.Assets;

/// <summary>Assets of every kind from a catalog and from packaged files: who finds them, who holds them, when they go.</summary>
public sealed class SharedAssetTests : IDisposable
{
    private const string ShaderText = "#pragma keywords _GLOW\n#pragma pass SRPDefaultUnlit\nvoid main() { }";

    private static int s_Reads;

    private readonly string m_Folder = Directory.CreateTempSubdirectory("shared-assets").FullName;
    private readonly GameLoop m_Loop = new();

    public SharedAssetTests()
    {
        s_Reads = 0;
        Resources.AddFolder(Path.Combine(m_Folder, "app"));
        // The widths tell the sources apart: 2 is the packaged hero, 8 the hero of the catalog,
        // and 3 the old picture that exists only as a packaged file.
        WritePicture("app/art/hero.png", width: 2);
        WritePicture("app/art/old.png", width: 3);
        WritePicture("catalog/art/hero.png", width: 8);
        Write("catalog/art/frame.sprite.json", """{ "picture": "hero.png", "border": [1, 2, 3, 4] }""");
        Write("catalog/art/Glow.glsl", ShaderText);
        // The names starting with a dot are resolved from the material's own folder, so they lead
        // to art/Glow and art/hero.
        Write("catalog/art/glow.material.json", """
            { "shader": "./Glow", "keywords": ["_GLOW"], "textures": { "_MainTex": "../art/hero" }, "floats": { "_Power": 2 } }
            """);
        Write("catalog/art/quad.mesh.json", """{ "positions": [[0, 0], [2, 0], [0, 4]], "triangles": [[0, 1, 2]] }""");
        Write("catalog/notes/a.note", "");
        // "art/old" is missing from the catalog and must come from the packaged files. The last
        // row of the pose holds the translation, 5, 6, 7.
        Write("catalog/Hero.json", """
            {
              "material": "art/glow", "mesh": "art/quad", "bytes": "notes/a.note", "sprites": ["art/frame", "art/old"],
              "pose": [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 5, 6, 7, 1]
            }
            """);
        Write("catalog/scenes/page.json", """
            { "objects": [ { "name": "Page", "children": [
              { "name": "Picture", "active": false, "components": [ { "type": "Image", "sprite": "art/hero" } ] },
              { "name": "Label", "components": [ { "type": "Text", "font": "fonts/title" } ] } ] } ] }
            """);
        WholeFile.Write(Path.Combine(m_Folder, "catalog/fonts/title.ttf"), File.ReadAllBytes(Resources.FindFile("fonts/default.ttf")!));
    }

    public void Dispose()
    {
        m_Loop.Dispose();
        Directory.Delete(m_Folder, recursive: true);
    }

    [Fact]
    public void AStoredAssetNamesAssetsOfEveryKindAndHoldsThem()
    {
        Pack();
        AssetOperation<Hero> load = Wait(AssetCatalogs.Load<Hero>("Hero"));
        Hero hero = load.Result!;
        Texture picture = hero.Material!.Texture!;
        Assert.Equal((8, 3), (picture.Width, hero.Sprites[1].Texture.Width));
        Assert.Same(picture, hero.Sprites[0].Texture);
        Assert.Equal(new Vector4(1, 2, 3, 4), hero.Sprites[0].Border);
        Assert.Equal((true, 2f), (hero.Material.IsKeywordEnabled("_GLOW"), hero.Material.GetFloat(ShaderProperty.ToId("_Power"))));
        // The corners span 0 to 2 and 0 to 4, so the centre is (1, 2, 0).
        Assert.Equal(new Vector3(1, 2, 0), hero.Mesh!.Bounds.Center);
        Assert.Equal(new Vector3(5, 6, 7), hero.Pose.Translation);

        // The picture itself is asked for as a Sprite, and must share the texture that the hero
        // already uses.
        AssetOperation<Sprite> sprite = Wait(AssetCatalogs.Load<Sprite>("art/hero.png"));
        Assert.Same(picture, sprite.Result!.Texture);
        load.Release();
        // A second release of the same operation must not count. If it did, it would take away the
        // hold of the other operation and the picture would be gone too early.
        load.Release();
        Assert.All<EngineObject>(
            [hero, hero.Material, hero.Material.Shader, hero.Mesh, hero.Bytes!, .. hero.Sprites],
            a => Assert.True(a.IsDestroyed));
        Assert.False(picture.IsDestroyed);
        sprite.Release();
        Assert.True(picture.IsDestroyed);
    }

    [Fact]
    public void AKeyIsReadOnceAndAReleaseDuringTheLoadCounts()
    {
        Pack();
        // There is no such note, and Wait doesn't look at the outcome. This load merely has to be
        // over before the next ones start, and it adds nothing to s_Reads.
        Wait(AssetCatalogs.Load<Note>("notes/none"));
        AssetOperation<Note> early = AssetCatalogs.Load<Note>("notes/a");
        early.Release();
        // With or without its extension the name means the same asset, so both operations get one
        // Note from one read. The released operation ends as Failed without a result, yet doesn't
        // spoil the load for these two.
        AssetOperation<Note> first = AssetCatalogs.Load<Note>("notes/a"), second = AssetCatalogs.Load<Note>("notes/a.note");
        Note note = Wait(first).Result!;
        Assert.Same(note, Wait(second).Result);
        Assert.Equal((1, AssetStatus.Failed, null), (s_Reads, early.Status, early.Result));
        first.Release();
        Assert.False(note.IsDestroyed);
        second.Release();
        Assert.True(note.IsDestroyed);

        AssetOperation<Note> unwanted = AssetCatalogs.Load<Note>("notes/a");
        unwanted.Release();
        Wait(unwanted);
        // The file was still read, so the count is 2, but nobody held the note and it was
        // destroyed. Last is the way to see it, as the operation never hands it out.
        Assert.Equal((2, true), (s_Reads, Note.Last!.IsDestroyed));

        // One that somebody destroys behind its holders' backs is read anew.
        Wait(AssetCatalogs.Load<Note>("notes/a")).Result!.Destroy();
        Assert.True(Wait(AssetCatalogs.Load<Note>("notes/a")).Result.IsAlive());
    }

    [Fact]
    public void ASceneHoldsWhatItNamesUntilItsLastObjectOrCloneIsGone()
    {
        Pack();
        Wait(m_Loop.World.AddScene("page"));
        SceneObject page = m_Loop.World.Find("Page")!;
        Sprite sprite = page.GetComponentInChildren<Image>(includeInactive: true)!.Sprite!;
        Assert.Equal(8, sprite.Texture.Width);
        Assert.Equal("title", page.GetComponentInChildren<Text>()!.Font!.Name);

        // The same scene replaces itself. The sprite found below is the same object, so the new
        // scene must have taken hold of it before the old one let go.
        Wait(m_Loop.World.LoadScene("page"));
        Assert.True(page.IsDestroyed);
        SceneObject clone = m_Loop.World.Find("Page/Picture")!.Clone();
        Assert.Same(sprite, clone.GetComponent<Image>()!.Sprite);
        // Now the clone is the last holder, though it was never loaded from the scene file itself.
        m_Loop.World.Find("Page")!.DestroyNow();
        Assert.False(sprite.Texture.IsDestroyed);
        clone.DestroyNow();
        Assert.True(sprite.Texture.IsDestroyed);
    }

    [Theory]
    [InlineData("", "Near")]
    [InlineData(""", "components": [ { "type": "Button", "targetGraphic": "#None" } ]""", "Page")]
    public void OfScenesThatOverlapTheLastAskedForStaysIfItCanBeBuilt(string more, string shown)
    {
        Write("app/scenes/near.json", $$"""{ "objects": [ { "name": "Near" {{more}} } ] }""");
        Pack();
        Wait(AssetCatalogs.Load<Note>("notes/none"));
        // Both loads are under way at once. Without a fault "near" wins as the later request; with
        // a button that names an object the scene doesn't have, it fails and "page" stays.
        Task far = m_Loop.World.LoadScene("page"), near = m_Loop.World.LoadScene("near");
        // Not Wait, which would throw the fault that the second case expects.
        m_Loop.RunUntil(() => far.IsCompleted && near.IsCompleted);
        Assert.Equal(shown, Assert.Single(m_Loop.World.Roots).Name);
        Assert.Equal(shown == "Page", near.IsFaulted);
    }

    [Fact]
    public void ACycleIsFoundInAFileThatIsAlsoWaitingForADownload()
    {
        Write("app/Vain.json", """{ "note": "notes/a", "rival": "Vain" }""");
        // The note exists here and in the catalog. This copy lets Resources.Load get it at once,
        // while the load through the catalogs has to wait for the other.
        Write("app/notes/a.note", "");
        Pack();
        Wait(AssetCatalogs.Load<Note>("notes/none"));
        AssetOperation<Hero> waiting = AssetCatalogs.Load<Hero>("Vain");
        // Reads the same file while the first load is still unfinished. Each of the two must find
        // the cycle by itself rather than take the other's unfinished work for its own, or wait
        // for it.
        Assert.Contains("names itself", Assert.Throws<FormatException>(() => Resources.Load<Hero>("Vain")).Message);
        Assert.Contains("names itself", Wait(waiting).Fault!.Message);
    }

    [Fact]
    public void PackagedAssetsComeAtOnceAndOutliveTheRun()
    {
        Pack();
        Write("app/Own.json", """{ "sprites": ["art/hero"] }""");
        // One file, two ways: through the catalogs its sprite is the catalog's picture of width 8,
        // through Resources the packaged one of width 2.
        Texture2D loaded = Wait(AssetCatalogs.Load<Hero>("Own")).Result!.Sprites[0].Texture;
        Sprite own = Resources.Load<Hero>("Own")!.Sprites[0];
        Assert.Equal((8, 2), (loaded.Width, own.Texture.Width));
        Assert.Same(Resources.Load<Texture2D>("art/old"), Wait(AssetCatalogs.Load<Sprite>("art/old")).Result!.Texture);

        // Ends the run early; Dispose does it again after the test, so the loop must bear that.
        // What came from the catalog goes with the run, what is packaged stays.
        m_Loop.Dispose();
        Assert.Equal((true, false), (loaded.IsDestroyed, own.Texture.IsDestroyed));
    }

    /// <summary>
    /// The place counts from zero, so $.sprites[1] is the second sprite. Bad names Rival, which
    /// names Bad again, so a cycle is found across files too. The wide border needs 5 + 4 = 9
    /// texels of a picture that has 8.
    /// </summary>
    [Theory]
    [InlineData(
        """{ "note": "notes/a", "sprites": ["art/hero", "art/none"] }""",
        "Bad.json, $.sprites[1]: There is no Sprite \"art/none\".")]
    [InlineData("""{ "note": "notes/a", "rival": "Rival" }""", "\"Bad.json\" names itself")]
    [InlineData("""{ "note": "notes/a", "material": "bad" }""", "has no keyword \"_GLOOM\"")]
    [InlineData("""{ "note": "notes/a", "mesh": "bad" }""", "There are 1 \"colors\" for 2 vertices.")]
    [InlineData("""{ "sprites": ["endless"] }""", "\"texelsPerUnit\" must be more than 0.")]
    [InlineData("""{ "sprites": ["wide"] }""", "The \"border\" doesn't fit a picture of 8 x 8 texels.")]
    [InlineData("""{ "pose": [1, 2] }""", "16 numbers are needed")]
    [InlineData("""{ "pose": { "m00": 1 } }""", "m00")]
    public void AnAssetThatCantBeReadNamesThePlaceAndHoldsNothing(string text, string fault)
    {
        Write("catalog/Bad.json", text);
        Write("catalog/Rival.json", """{ "rival": "Bad" }""");
        Write("catalog/bad.material.json", """{ "shader": "art/Glow", "keywords": ["_GLOOM"] }""");
        Write("catalog/endless.sprite.json", """{ "picture": "art/hero.png", "texelsPerUnit": 0 }""");
        Write("catalog/wide.sprite.json", """{ "picture": "art/hero.png", "border": [5, 0, 4, 0] }""");
        Write("catalog/bad.mesh.json", """{ "positions": [[0, 0], [1, 1]], "colors": ["#ffffff"], "triangles": [] }""");
        Pack();
        Assert.Contains(fault, Wait(AssetCatalogs.Load<Hero>("Bad")).Fault!.Message);
        // The note may be let go later than the fault is reported, so the loop runs on until it is
        // destroyed. Texts without a note pass at once; for the others s_Reads is checked first,
        // so Last is from this test.
        m_Loop.RunUntil(() => !text.Contains("note") || (s_Reads == 1 && Note.Last!.IsDestroyed));
    }

    /// <summary>
    /// Packs the whole tree, with each file named by its path relative to "catalog". Files written
    /// there later are not in the bundles, so a test calls this after its last catalog file.
    /// </summary>
    private void Pack()
    {
        string folder = Path.Combine(m_Folder, "catalog");
        var packer = new CatalogPacker("packaged");
        foreach (string file in Directory.GetFiles(folder, "*", SearchOption.AllDirectories))
        {
            packer.Add("all", Path.GetRelativePath(folder, file), file);
        }

        packer.Write(Path.Combine(m_Folder, "app", "catalog.json"), key: null);
    }

    /// <summary>
    /// A failed operation counts as finished too, and it is returned so that a test can go on to
    /// its Result or Fault.
    /// </summary>
    private AssetOperation<T> Wait<T>(AssetOperation<T> operation)
    {
        m_Loop.RunUntil(() => operation.Status != AssetStatus.Running);
        return operation;
    }

    private void Wait(Task task)
    {
        m_Loop.RunUntil(() => task.IsCompleted);
        // Throws the task's own exception, where Wait() would wrap it in an AggregateException.
        task.GetAwaiter().GetResult();
    }

    private void Write(string path, string text) => WholeFile.Write(Path.Combine(m_Folder, path), System.Text.Encoding.UTF8.GetBytes(text));

    private void WritePicture(string path, int width)
    {
        using var picture = new SKBitmap(width, 8);
        using SKData png = picture.Encode(SKEncodedImageFormat.Png, 100);
        WholeFile.Write(Path.Combine(m_Folder, path), png.AsSpan());
    }

    /// <summary>A kind of the game's own.</summary>
    private sealed class Note : EngineObject
    {
        public static Note? Last { get; private set; }

        /// <summary>
        /// Nothing here calls this; the attribute ties it to the extension, and the engine runs it
        /// when it loads a ".note" file.
        /// </summary>
        [AssetReader(".note")]
        private static Note Read(AssetFile file)
        {
            s_Reads++;
            return Last = new Note();
        }
    }

    private sealed class Hero : ConfigurationAsset
    {
        [Stored("material")]
        public Material? Material;

        [Stored("mesh")]
        public Mesh? Mesh;

        [Stored("bytes")]
        public ByteAsset? Bytes;

        [Stored("sprites")]
        public Sprite[] Sprites = [];

        [Stored("pose")]
        public Matrix4x4 Pose;

        /// <summary>
        /// A reference to its own kind is what makes cycles possible.
        /// </summary>
        [Stored("rival")]
        public Hero? Rival;

        [Stored("note")]
        public Note? Note;
    }
}
