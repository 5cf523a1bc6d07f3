using System.Runtime.CompilerServices;

namespace Engine.Rendering;

public static class RenderingOfWorld
{
    private static readonly ConditionalWeakTable<World, RenderWorld> s_ByWorld = [];

    extension(World world)
    {
        /// <summary>What cameras can see of the world; made when first asked for.</summary>
        public RenderWorld Rendering => s_ByWorld.GetValue(world, static w => new RenderWorld(w));
    }
}
