/*
 * Holds a small skeleton as JSON and makes it into data that can be drawn. The tests of the mesh
 * generator count on its details: bones and slots are addressed by their position in the lists, so
 * the arm is bone 7 and the glow slot 3, and an entry put in between would shift the expected
 * numbers. Lengths are in pixels, 10 to the unit.
 */
using Engine.Graphics;
using Engine.Skeletons;

namespace Render.Tests.Skin;

/// <summary>A cloth on five bones, a plain mesh, a glowing region on a second page and a slot on an inactive bone.</summary>
internal static class Puppet
{
    // The cloth's lightest bone moves as the mean of the other four, so nothing is lost with it unless the weights go undivided.
    public const string Text = """
        {
          "pixelsPerUnit": 10,
          "pages": [
            { "material": "a", "size": [20, 20], "regions": { "cloth": [0, 0, 10, 10], "flag": [10, 0, 10, 10], "ghost": [0, 0, 20, 20] } },
            { "material": "b", "size": [20, 20], "regions": { "glow": [5, 5, 10, 10], "spark": [0, 10, 10, 10] } }
          ],
          "bones": [
            { "name": "root" },
            { "name": "b1", "parent": "root" }, { "name": "b2", "parent": "root" }, { "name": "b3", "parent": "root" },
            { "name": "b4", "parent": "root" }, { "name": "b5", "parent": "root" },
            { "name": "off", "parent": "root", "active": false },
            { "name": "arm", "parent": "root", "position": [8, 1], "rotation": 30, "scale": [0.8, 1.2] },
            { "name": "lamp", "parent": "root", "position": [2, 0] }
          ],
          "slots": [
            { "name": "cloth", "bone": "root", "dark": "#804020", "attachments": { "cloth": {
              "position": [-10, 0], "grid": [1, 1],
              "weights": [{ "b1": 15, "b2": 20, "b3": 16, "b4": 25, "b5": 24 }, { "b4": 1, "arm": 1, "off": 2 }] } } },
            { "name": "ghost", "bone": "off", "attachments": { "ghost": {} } },
            { "name": "flag", "bone": "arm", "color": "#ffffff80", "dark": "#ff0000", "attachments": { "flag": { "grid": [1, 1] } } },
            { "name": "glow", "bone": "lamp", "color": "#ff800080", "additive": true, "attachments": { "glow": {}, "spark": {} } }
          ],
          "animations": {
            "wave": { "bones": {
              "b1": { "move": { "0": [0, 0], "1": [-1, 2] } },
              "b2": { "move": { "0": [0, 0], "1": [-4.25, 2] } },
              "b3": { "move": { "0": [0, 0], "1": [3.0625, 2] } },
              "b4": { "move": { "0": [0, 0], "1": [-1, 4.4] } },
              "b5": { "move": { "0": [0, 0], "1": [-1, -0.5] } },
              "off": { "rotate": { "0": 0, "1": 10 } },
              "arm": { "rotate": { "0": 0, "1": 40 }, "scale": { "0": 1, "1": [-1.2, 0.7] } },
              "lamp": { "move": { "0": [0, 0], "1": [3, -2] } }
            } },
            "swap": { "slots": { "glow": { "shows": { "1": "spark" } } }, "drawOrder": { "1": ["glow", "flag"] } },
            "appear": { "bones": { "lamp": { "scale": { "0": 0, "1": 1 } } } }
          }
        }
        """;

    /// <summary>
    /// Each call parses anew and makes its own materials, so tests can change the result freely.
    /// The weights of the cloth can be checked by hand: at the end of "wave" the four heavier
    /// bones, weighted 20, 16, 25 and 24, move by (-85 + 49 - 25 - 24) / 85 = -1 and (40 + 32 + 110
    /// - 12) / 85 = 2, just like b1.
    /// </summary>
    public static SkeletonData Create(string text = Text)
    {
        var data = SkeletonData.Parse(text, "puppet");
        // Four pixels of four bytes each, as many as a 2 by 2 texture in Rgba32 takes.
        byte[] quarters = [255, 0, 0, 255, 0, 255, 0, 255, 0, 0, 255, 255, 255, 255, 0, 255];
        foreach (AtlasPage page in data.Pages)
        {
            // The text only names the materials. Each page gets a real one under that name, by
            // which a test can tell which page a submesh uses.
            page.Material = new Material(Engine.Resources.Load<Shader>("shaders/SkeletonSkin")!)
            {
                Name = page.MaterialName,
                Texture = new Texture2D(2, 2, TextureFormat.Rgba32, quarters),
            };
        }

        return data;
    }
}
