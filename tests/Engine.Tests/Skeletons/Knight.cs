/*
 * Supplies tests with one small skeleton as JSON text, and with the data parsed from it afresh on
 * each call. Pages name regions, bones name their parents, slots name bones, and the animations
 * refer to bones, slots and attachments, so a name changed in one section has to be changed in the
 * others as well.
 */
using Engine.Skeletons;

namespace Engine.Tests.Skeletons;

/// <summary>A skeleton with one of everything, in round numbers: ten pixels make a unit.</summary>
internal static class Knight
{
    /// <summary>
    /// Some entries are there for their edge cases. The events of "kick" are listed at times 4, 0
    /// and 1, out of order. "half" borrows the region "body", the slot "mask" shows nothing until
    /// "kick" switches it on at 3, and the slot "body" changes to "half" at 2 and to nothing at 3.
    /// Tests that count on these numbers break when they are altered.
    /// </summary>
    public const string Text = """
        {
          "pixelsPerUnit": 10,
          "pages": [
            { "material": "./body", "size": [100, 50], "regions": { "body": [0, 0, 20, 40], "leg": [20, 0, 10, 20] } },
            { "material": "./fire", "size": [20, 10], "regions": { "low": [0, 0, 10, 10], "high": [10, 0, 10, 10] } }
          ],
          "bones": [
            { "name": "hip", "position": [0, 20] },
            { "name": "thigh", "parent": "hip" },
            { "name": "shin", "parent": "thigh", "position": [0, -10] },
            { "name": "hand", "parent": "hip", "position": [10, 10], "rotation": 90, "scale": 2 }
          ],
          "slots": [
            { "name": "leg", "bone": "thigh", "attachments": {
              "leg": { "pivot": [5, 0], "grid": [1, 2], "weights": [{ "thigh": 1 }, { "thigh": 3, "shin": 1 }, { "shin": 1 }] } } },
            { "name": "body", "bone": "hip", "attachments": {
              "body": { "pivot": [10, 40] },
              "half": { "region": "body", "points": [[0, 0], [20, 0], [0, 40]], "triangles": [[0, 1, 2]] } } },
            { "name": "mask", "bone": "hip", "shows": null, "attachments": { "mask": { "clipping": true } } },
            { "name": "fire", "bone": "hand", "additive": true, "attachments": { "fire": { "sequence": ["low", "high"], "fps": 2 } } }
          ],
          "animations": {
            "kick": {
              "bones": {
                "shin": { "rotate": { "0": 0, "1": 90 } },
                "hand": { "move": { "curve": "smooth", "0": [0, 0], "3": [40, 0] }, "scale": { "curve": "step", "1": 2, "2": [1, 3] } }
              },
              "slots": {
                "body": { "color": { "0": "#ffffff", "2": "#ff000000" }, "shows": { "2": "half", "3": null } },
                "mask": { "shows": { "3": "mask" } }
              },
              "drawOrder": { "1": ["fire", "leg"], "2": [] },
              "events": [{ "time": 4, "name": "end" }, { "time": 0, "name": "start" }, { "time": 1, "name": "hit", "int": 7 }]
            },
            "stand": { "events": [{ "time": 0, "name": "still" }] }
          }
        }
        """;

    public static SkeletonData Parse() => SkeletonData.Parse(Text, "knight");
}
