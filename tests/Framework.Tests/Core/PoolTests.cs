/*
 * Checks what the pools hand out again, what they drop and in which state a reused object arrives.
 * Most tests free known objects and then compare references with what Malloc returns, so the order
 * of the calls decides the outcome. Some pools are static and keep their content between tests, so
 * a test relies on no other one using the same type argument.
 */
using zorv.exception;
using zorv.utils;

namespace Framework.Tests.Core;

public class PoolTests
{
    [Fact]
    public void ABytePoolKeepsAFewArraysOfItsSize()
    {
        var pool = new ByteBufferPool(8, 2);
        byte[][] arrays = [pool.Malloc(), pool.Malloc(), pool.Malloc()];
        arrays[1][0] = 7;
        foreach (byte[] array in arrays)
        {
            pool.Free(array);
        }

        // The last array freed comes back first. The pool holds two, so the third one freed was
        // dropped, and the 7 shows that content is not cleared.
        Assert.Same(arrays[1], pool.Malloc());
        Assert.Equal(7, arrays[1][0]);
        Assert.Same(arrays[0], pool.Malloc());
        byte[] fresh = pool.Malloc();
        Assert.All(arrays, array => Assert.NotSame(array, fresh));
        Assert.Throws<ArgsException>(() => pool.Free(new byte[7]));
        Assert.Throws<ArgsException>(() => pool.Free(null!));
    }

    [Fact]
    public void AHolderGivesBackOneLeaseBeforeTheNext()
    {
        var pool = new ByteBufferPool(8, 4);
        byte[] array;
        using (var holder = new ByteBufferHolder())
        {
            array = holder.Get(pool);
            // The first lease is returned before the second is taken, so the pool hands out the
            // same array.
            Assert.Same(array, holder.Get(pool));
            Assert.Equal(3, holder.Get(3).Length);
            // Disposal follows this release and must not return the array again, or both Malloc
            // calls below would give the same one.
            holder.Release();
        }

        Assert.Same(array, pool.Malloc());
        Assert.NotSame(array, pool.Malloc());
    }

    [Fact]
    public void AStreamPoolLendsEmptyStreamsAndDropsGrownOnes()
    {
        var pool = new MemoryStreamPool(16, 300, 1);
        MemoryStream small;
        using (var holder = new MemoryStreamHolder())
        {
            small = holder.Get(pool);
            // A MemoryStream grows to at least 256 bytes, and later at least doubles. So 20 bytes
            // stay within the pool's 300, while the 300 bytes written below lead to 512 and the
            // stream is closed instead of kept.
            small.Write(new byte[20]);
        }

        Assert.Same(small, pool.Malloc());
        Assert.Equal((0, 0), (small.Position, small.Length));
        small.Write(new byte[300]);
        pool.Free(small);
        Assert.False(small.CanWrite);
        Assert.Equal(16, pool.Malloc().Capacity);
    }

    [Fact]
    public void EachPoolKeepsItsNumberOfObjects()
    {
        var single = new ObjPoolInsNoThreadSafe<object>();
        Assert.Equal(32, Kept(single.Free, single.Malloc));
        Assert.Equal(32, Kept(ObjPoolIns<object>.Free, ObjPoolIns<object>.Malloc));
        Assert.Equal(33, Kept(ObjPoolInsThreadLocal<object>.Free, ObjPoolInsThreadLocal<object>.Malloc));

        // Counts what a pool retains of 40 freed objects by draining it until null. It must start
        // empty, or leftovers would be counted too.
        static int Kept(Action<object> free, Func<object?> malloc)
        {
            Assert.Null(malloc());
            for (int i = 0; i < 40; i++)
            {
                free(new object());
            }

            int kept = 0;
            while (malloc() is not null)
            {
                kept++;
            }

            return kept;
        }
    }

    [Fact]
    public void AnArrayPoolGoesByExactLength()
    {
        // Arrays of length 0 are one shared instance.
        Assert.Same(ObjArrayPoolIns<Version>.Malloc(0), ObjArrayPoolIns<Version>.Malloc(0));
        Version[] array = ObjArrayPoolIns<Version>.Malloc(3);
        array[1] = new Version();
        ObjArrayPoolIns<Version>.Free(array);
        Assert.NotSame(array, ObjArrayPoolIns<Version>.Malloc(4));
        Assert.Same(array, ObjArrayPoolIns<Version>.Malloc(3));
        // The element is still there, so whoever takes an array must expect old content.
        Assert.NotNull(array[1]);
        // Length 16 is not pooled: the freed array does not come back.
        Version[] large = ObjArrayPoolIns<Version>.Malloc(16);
        ObjArrayPoolIns<Version>.Free(large);
        Assert.NotSame(large, ObjArrayPoolIns<Version>.Malloc(16));
    }

    [Fact]
    public void AThreadSScratchStreamsAreReused()
    {
        var cache = new ThreadLocalMemoryStreamData(16);
        MemoryStreamData data = cache.GetCacheMemoryData();
        data.Stream.Write([1, 2, 3]);
        Assert.Same(data, cache.GetCacheMemoryData());
        // Reuse only rewinds this stream: the length stays at the full 16 and the old bytes
        // remain. The buffer is fixed, so 17 bytes do not fit.
        Assert.Equal((0L, 16L, (byte)2), (data.Stream.Position, data.Stream.Length, data.Data[1]));
        Assert.Throws<NotSupportedException>(() => data.Stream.Write(new byte[17]));

        // Reading this property empties and rewinds the stream, so the test works on its own
        // reference until the last lines.
        MemoryStream stream = MemoryStreamUtils.GlobalThreadLocalMemory;
        stream.Write(new byte[10]);
        stream.Position = 4;
        // Both counts start at the position: with 10 bytes written and position 4, 6 are readable.
        Assert.Equal((stream.Capacity - 4, 6), (MemoryStreamUtils.WritableBytes(stream), MemoryStreamUtils.ReadableBytes(stream)));
        Assert.Same(stream, MemoryStreamUtils.GlobalThreadLocalMemory);
        Assert.Equal((0, 0), (stream.Position, stream.Length));
    }
}
