using System.Runtime.CompilerServices;

namespace Engine.Ui;

public static class GuiOfLoop
{
    private static readonly ConditionalWeakTable<GameLoop, ImmediateGui> s_Guis = [];

    extension(GameLoop loop)
    {
        /// <summary>The loop's immediate-mode GUI, made when first asked for.</summary>
        public ImmediateGui Gui => s_Guis.GetValue(loop, static l => new ImmediateGui(l));
    }
}
