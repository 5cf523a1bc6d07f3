/*
 * Finds or makes the one UiSystem of a game loop in a weak table, with the last answer kept to
 * skip the lookup.
 */
using System.Runtime.CompilerServices;

namespace Engine.Ui;

public static class UiOfLoop
{
    /// <summary>
    /// An entry doesn't keep its loop alive, even though its value is built from that loop.
    /// </summary>
    private static readonly ConditionalWeakTable<GameLoop, UiSystem> s_Systems = [];
    private static (GameLoop? Loop, UiSystem? Ui) s_Last;

    extension(GameLoop loop)
    {
        /// <summary>The loop's UI, made when first asked for.</summary>
        public UiSystem Ui
        {
            get
            {
                if (s_Last.Loop != loop)
                {
                    s_Last = (loop, s_Systems.GetValue(loop, static l => new UiSystem(l)));
                }

                return s_Last.Ui!;
            }
        }
    }
}
