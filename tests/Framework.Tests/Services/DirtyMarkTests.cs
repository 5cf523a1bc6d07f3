/*
 * Checks how dirty marks are set, refused, cleared and reported upwards. Two small private nodes
 * give the abstract mark classes a body by forwarding MarkAllDirty and ClearDirty to the status
 * methods. The last test nests real containers and counts the calls of the root's monitor to see
 * how far a change climbs.
 */
using zorv.dirtycontainer;
using zorv.exception;

namespace Framework.Tests.Services;

public class DirtyMarkTests
{
    [Fact]
    public void MarksCoverEveryIndexThatTheyCanHoldAndNoOther()
    {
        var node = new Node();

        // The last pair needs word 16385, for which plain doubling would ask for more words than there may be.
        int[] indices = [0, 63, 64, 320, 384, 64 * 16384, 64 * 16385, (64 * 32767) - 1];
        foreach (int idx in indices)
        {
            Assert.False(node.IsDirty(idx));
            Assert.True(node.SetDirty(idx));
            Assert.False(node.SetDirty(idx));
            Assert.True(node.IsDirty(idx));
            // The indices must stay in ascending order: 64 is checked as the neighbour of 63
            // before it is marked itself. For the last one the neighbour lies past the end, where
            // IsDirty answers false and does not throw.
            Assert.False(node.IsDirty(idx + 1));
        }

        // Index 64 * 32767 is the first that no word can hold. SetDirty throws there and below
        // zero, while IsDirty(-1) only answers false.
        Assert.Throws<ArgsException>(() => node.SetDirty(64 * 32767));
        Assert.Throws<ArgsException>(() => node.SetDirty(-1));
        Assert.False(node.IsDirty(-1));
        node.ClearDirty();
        Assert.DoesNotContain(indices, node.IsDirty);
    }

    [Fact]
    public void SmallNodesRefuseWhatDoesNotFitTheirWord()
    {
        var node = new Node64();
        node.MarkStatusDirty();
        Assert.True(node.IsAllDirty());
        node.ClearDirty();
        for (int i = 0; i < 64; i++)
        {
            Assert.False(node.IsAllDirty());
            Assert.True(node.SetDirty(i));
        }

        Assert.True(node.IsAllDirty());
        Assert.Equal("param error", Assert.Throws<ArgsException>(() => node.SetDirty(64)).Message);
        Assert.Throws<ArgsException>(() => node.IsDirty(-1));
    }

    [Fact]
    public void AReportClimbsOnlyWhileItTurnsMarks()
    {
        int told = 0;
        var root = new DirtyContainerMap<string, DirtyContainerVector<DirtyContainerMap<int, string>>>();
        root.Init(new DirtyContainerMarkMonitor(root, () => told++), null);
        var vector = new DirtyContainerVector<DirtyContainerMap<int, string>>();
        var leaf = new DirtyContainerMap<int, string>();
        root.Set("v", vector);
        vector.Set(3, leaf);
        root.ClearDirty();

        told = 0;
        leaf.Set(1, "a");
        // The clearing of the root reached the vector too, or the leaf's report would have stopped
        // there.
        Assert.Equal((1, true, true), (told, vector.IsDirty(3), root.IsDirty("v")));
        // Key 2 and slot 5 are new marks, but the root's mark for "v" is already turned, so the
        // monitor stays at one call.
        leaf.Set(2, "b");
        vector.Set(5, new());
        Assert.Equal(1, told);

        leaf.MarkDirtyUp(null);
        Assert.Equal(1, told);
        root.ClearDirty();
        vector.MarkDirtyUp(null);
        Assert.Equal(2, told);
    }

    private sealed class Node : DirtyContainerMarkVector
    {
        public override void MarkAllDirty() => MarkStatusDirty();

        public override void ClearDirty() => ClearStatusDirty();
    }

    private sealed class Node64 : DirtyContainerMarkVector64
    {
        public override void MarkAllDirty() => MarkStatusDirty();

        public override void ClearDirty() => ClearStatusDirty();
    }
}
