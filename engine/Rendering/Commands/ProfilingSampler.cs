namespace Engine.Rendering;

/// <summary>Names a stretch of the frame's work among the recorded commands. Nothing is timed.</summary>
public sealed class ProfilingSampler(string name)
{
    public string Name { get; } = name;

    /// <summary>Opens the stretch; disposing the result closes it.</summary>
    /// <param name="buffer">Records the stretch's begin and end among its commands.</param>
    public Scope Open(CommandBuffer? buffer = null) => new(this, buffer);

    public readonly struct Scope : IDisposable
    {
        private readonly ProfilingSampler m_Sampler;
        private readonly CommandBuffer? m_Buffer;

        internal Scope(ProfilingSampler sampler, CommandBuffer? buffer)
        {
            m_Sampler = sampler;
            m_Buffer = buffer;
            buffer?.BeginSample(sampler);
        }

        public void Dispose() => m_Buffer?.EndSample(m_Sampler);
    }
}
