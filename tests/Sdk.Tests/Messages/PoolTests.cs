/*
 * Checks the pools for memory streams and for objects: in which order they give things back, how
 * much they keep and what they do when disposed or when no policy is set.
 */
using Tavu.ProtocolBuffers;

namespace Sdk.Tests.Messages;

public class PoolTests
{
    [Fact]
    public void StacksGiveTheLastStreamBackFirstAndTheDefaultKeepsNone()
    {
        foreach (MemoryStreamStack stack in new MemoryStreamStack[] { new ThreadSafeStack(), new ThreadUnsafeStack() })
        {
            (MemoryStream first, MemoryStream second) = (stack.Pop(), stack.Pop());
            stack.Push(first);
            stack.Push(second);
            Assert.Same(second, stack.Pop());
            // Disposing empties the stack, but it can still be used and then makes a new stream.
            // The streams it held stay open: writing to the first one would throw if it had been
            // closed.
            stack.Dispose();
            Assert.NotSame(first, stack.Pop());
            first.WriteByte(1);
        }

        var bag = new ConcurrentBagStack();
        MemoryStream stream = bag.Pop();
        bag.Push(stream);
        Assert.Same(stream, bag.Pop());
        Assert.Throws<InvalidOperationException>(bag.Dispose);

        // This stack drops what is pushed, so a new stream comes back.
        var none = new AllocationStack();
        none.Push(stream);
        Assert.NotSame(stream, none.Pop());
    }

    [Fact]
    public void APolicyKeepsAsManyObjectsAsItMay()
    {
        var policy = new DefaultPooledPolicy(2);
        Pooled[] objects = [new(), new(), new()];
        // The limit is 2, so the third object is dropped. The other two come back in reverse
        // order, and after that a new one is made.
        Array.ForEach(objects, policy.Put);

        Assert.Same(objects[1], policy.Pop<Pooled>());
        Assert.Same(objects[0], policy.Pop<Pooled>());
        Assert.DoesNotContain(policy.Pop<Pooled>(), objects);
    }

    [Fact]
    public void WithoutAPolicyPooledObjectsAreNew()
    {
        Pooled inst = PooledObjectProxy.Pop<Pooled>();
        // The object is marked as pooled although no policy keeps it, and Put then lets it go.
        Assert.True(inst.IsAllocInObjPool());
        PooledObjectProxy.Put(inst);
        Assert.NotSame(inst, PooledObjectProxy.Pop<Pooled>());
    }

    private sealed class Pooled : IPooledDisposable
    {
        private bool isPooled;

        public bool IsAllocInObjPool() => isPooled;

        public void SetAllocInObjPool(bool pooled) => isPooled = pooled;

        public void Dispose()
        {
        }
    }
}
