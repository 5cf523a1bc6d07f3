using System.Diagnostics;

namespace Engine.Rendering;

/// <summary>Measures a named stretch of the frame's work on the processor.</summary>
public sealed class ProfilingSampler(string name)
{
    private long m_Ticks;

    public string Name { get; } = name;

    /// <summary>How often the stretch was run.</summary>
    public int Count { get; private set; }

    public TimeSpan Elapsed => Stopwatch.GetElapsedTime(0, m_Ticks);

    /// <summary>Opens the stretch; disposing the result closes it.</summary>
    /// <param name="buffer">Records the stretch's begin and end among its commands.</param>
    public Scope Open(CommandBuffer? buffer = null) => new(this, buffer);

    public readonly struct Scope : IDisposable
    {
        private readonly ProfilingSampler m_Sampler;
        private readonly CommandBuffer? m_Buffer;
        private readonly long m_Start;

        internal Scope(ProfilingSampler sampler, CommandBuffer? buffer)
        {
            m_Sampler = sampler;
            m_Buffer = buffer;
            m_Start = Stopwatch.GetTimestamp();
            buffer?.BeginSample(sampler);
        }

        public void Dispose()
        {
            m_Buffer?.EndSample(m_Sampler);
            m_Sampler.m_Ticks += Stopwatch.GetTimestamp() - m_Start;
            m_Sampler.Count++;
        }
    }
}
