/*
 * Runs 5000 random steps on an ObjectList and on a plain List side by side, and compares them now
 * and then. The fixed seed makes a failure repeatable.
 */
namespace Engine.Tests.Core;

public sealed class ObjectListTests
{
    [Fact]
    public void KeepsTheOrderOfAPlainListWhateverGoesAndMoves()
    {
        var random = new Random(1);
        Thing[] things = [.. Enumerable.Range(0, 12).Select(_ => new Thing())];
        var list = new ObjectList<Thing>();
        var plain = new List<Thing>();
        for (int step = 0; step < 5000; step++)
        {
            Thing thing = things[random.Next(things.Length)];
            bool wasIn = plain.Remove(thing);
            if (random.Next(2) == 0)
            {
                // The thing may not be in the list at all; removing it must then change nothing.
                list.Remove(thing);
            }
            else if (wasIn)
            {
                // Runs from -1 to 11, so it can lie outside the list. Move must clamp as the plain
                // list does: with 3 others left, 11 becomes 3 and -1 becomes 0.
                int index = random.Next(-1, things.Length);
                plain.Insert(Math.Clamp(index, 0, plain.Count), thing);
                list.Move(thing, index);
            }
            else
            {
                plain.Add(thing);
                list.Add(thing);
            }

            // Reading closes the gaps, so most steps leave them open.
            if (random.Next(6) == 0)
            {
                Assert.Equal(plain.IndexOf(thing), list.IndexOf(thing));
                Assert.Equal(plain, list);
            }
        }
    }

    private sealed class Thing : EngineObject;
}
