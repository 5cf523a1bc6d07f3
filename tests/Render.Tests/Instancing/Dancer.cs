/*
 * Writes a complete set of source files for a skeleton into a temporary folder and registers that
 * folder with Resources. The constructor writes the skeleton text, a material and a picture, which
 * refer to each other by relative paths. Bake then runs the baker on the skeleton file within the
 * test's own process and hands back its exit code and errors. Dispose deletes the folder, so what
 * is loaded from it has to be loaded before then.
 */
using Engine;
using SkiaSharp;

namespace Render.Tests.Instancing;

/// <summary>A folder of resources with a skeleton that has one of everything. It stands within a unit of its origin.</summary>
internal sealed class Dancer : IDisposable
{
    /// <summary>
    /// The regions on the page don't overlap, so each part shows its own piece of the picture. A
    /// limb's grid of [1, 2] has three rows of points, and its three weight entries run from the
    /// upper bone through a blend to the lower one. "walk" ends on the keys it starts with and so
    /// loops without a jump, while "cast" ends with the elbow turned by 140. "left", "middle" and
    /// "right" each hold the hip still, at x -10, -5 and 10, so "middle" lies a quarter of the way
    /// from left to right.
    /// </summary>
    public const string Text = """
        {
          "pixelsPerUnit": 50,
          "pages": [{ "material": "./art/skin", "size": [64, 64], "regions": {
            "body": [0, 0, 32, 32], "limb": [32, 0, 10, 32], "head": [0, 32, 24, 24], "eye": [48, 0, 12, 12], "blink": [48, 24, 12, 6],
            "low": [32, 40, 14, 14], "high": [48, 48, 14, 14] } }],
          "bones": [
            { "name": "hip", "position": [3, -8] },
            { "name": "thigh", "parent": "hip", "position": [-7, 0] }, { "name": "shin", "parent": "thigh", "position": [0, -16] },
            { "name": "thigh2", "parent": "hip", "position": [7, 0] }, { "name": "shin2", "parent": "thigh2", "position": [0, -16] },
            { "name": "chest", "parent": "hip", "position": [0, 14], "rotation": 8, "length": 25 },
            { "name": "neck", "parent": "chest", "position": [0, 22], "scale": [1.2, 0.9] },
            { "name": "arm", "parent": "chest", "position": [4, 10], "rotation": 50 },
            { "name": "elbow", "parent": "arm", "position": [0, -16] },
            { "name": "attack", "parent": "elbow", "position": [0, -14], "rotation": 20 }
          ],
          "slots": [
            { "name": "arm", "bone": "arm", "attachments": { "limb": {
              "pivot": [5, 0], "grid": [1, 2], "weights": [{ "arm": 1 }, { "arm": 1, "elbow": 1 }, { "elbow": 1 }] } } },
            { "name": "leg", "bone": "thigh", "attachments": { "limb": {
              "pivot": [5, 0], "grid": [1, 2], "weights": [{ "thigh": 1 }, { "thigh": 1, "shin": 2 }, { "shin": 1 }] } } },
            { "name": "leg2", "bone": "thigh2", "attachments": { "limb": {
              "pivot": [5, 0], "grid": [1, 2], "weights": [{ "thigh2": 1 }, { "thigh2": 1, "shin2": 1 }, { "shin2": 1 }] } } },
            { "name": "body", "bone": "chest", "attachments": { "body": {} } },
            { "name": "head", "bone": "neck", "attachments": { "head": { "color": "#ffffc0" } } },
            { "name": "eye", "bone": "neck", "attachments": { "eye": { "position": [4, 0] }, "blink": { "position": [4, 0] } } },
            { "name": "fire", "bone": "attack", "additive": true, "attachments": { "fire": { "sequence": ["low", "high"], "fps": 5 } } }
          ],
          "animations": {
            "walk": { "bones": {
              "hip": { "move": { "0": [0, 0], "0.5": [0, 4], "1": [0, 0] } },
              "thigh": { "rotate": { "0": 30, "0.5": -30, "1": 30 } }, "shin": { "rotate": { "0": 0, "0.5": -50, "1": 0 } },
              "thigh2": { "rotate": { "0": -30, "0.5": 30, "1": -30 } }, "shin2": { "rotate": { "0": -50, "0.5": 0, "1": -50 } },
              "arm": { "rotate": { "0": 0, "0.5": 30, "1": 0 } } } },
            "cast": {
              "bones": { "elbow": { "rotate": { "0": 0, "1": 140 } }, "attack": { "move": { "0": [0, 0], "1": [0, -4] } } },
              "slots": {
                "leg": { "color": { "0": "#ffffff", "0.5": "#40ff4080", "1": "#ffffff" } },
                "eye": { "shows": { "0.3": "blink", "0.6": null } } },
              "drawOrder": { "0.4": ["body", "arm"], "0.8": [] },
              "events": [{ "time": 0.5, "name": "hit", "int": 7, "float": 1.5, "string": "火" }] },
            "left": { "bones": { "hip": { "move": { "0": [-10, 0] } } } },
            "middle": { "bones": { "hip": { "move": { "0": [-5, 0] } } } },
            "right": { "bones": { "hip": { "move": { "0": [10, 0] } } } }
          }
        }
        """;

    /// <summary>
    /// Property initializers run before this body, so Folder already exists when SkeletonPath is
    /// first used. A test may pass other text, but it gets the same material and picture, so its
    /// pages should still name "./art/skin" and fit 64 by 64.
    /// </summary>
    public Dancer(string text = Text)
    {
        File.WriteAllText(SkeletonPath, text);
        string art = Directory.CreateDirectory(Path.Combine(Folder, "art")).FullName;
        // "./picture" is resolved next to the material and finds picture.png, just as "./art/skin"
        // in the skeleton's text leads to this file.
        File.WriteAllText(Path.Combine(art, "skin.material.json"), """
            { "shader": "shaders/SkeletonSkin", "textures": { "_MainTex": "./picture" } }
            """);

        // No two places look alike, and the body has a hole.
        using var picture = new SKBitmap(64, 64);
        // Pixels are listed row by row, so y is the outer loop. Red grows with x and green with y;
        // at x 20, y 10 the colour is (80, 40, 205). Blue never drops below 255 - 126 - 63 = 66,
        // so the casts can't overflow. The hole is 8 by 8 pixels and lies inside the "body"
        // region.
        picture.Pixels = [.. from y in Enumerable.Range(0, 64)
                             from x in Enumerable.Range(0, 64)
                             let isHole = x is >= 4 and < 12 && y is >= 12 and < 20
                             select new SKColor((byte)(x * 4), (byte)(y * 4), (byte)(255 - (x * 2) - y), (byte)(isHole ? 0 : 255))];
        using SKData png = picture.Encode(SKEncodedImageFormat.Png, 100);
        File.WriteAllBytes(Path.Combine(art, "picture.png"), png.ToArray());
        // Registered last, so that no lookup can meet a folder that is only half filled.
        Resources.AddFolder(Folder);
    }

    /// <summary>
    /// Each instance gets a new directory with a unique name, so several can exist side by side
    /// without overwriting each other's files.
    /// </summary>
    public string Folder { get; } = Directory.CreateTempSubdirectory("dancer").FullName;

    public string SkeletonPath => Path.Combine(Folder, "dancer.skeleton.json");

    /// <summary>Runs the baker, which writes the asset "dancer.baked".</summary>
    public (int ExitCode, string Errors) Bake(params string[] options)
    {
        // The tuple's parts are evaluated from left to right, so the errors are read after the
        // baker has run. Its normal output is dropped.
        var errors = new StringWriter();
        return (Baker.Program.Run([SkeletonPath, .. options], TextWriter.Null, errors), errors.ToString());
    }

    public void Dispose() => Directory.Delete(Folder, recursive: true);
}
