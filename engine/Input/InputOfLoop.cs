using System.Runtime.CompilerServices;

namespace Engine.Input;

public static class InputOfLoop
{
    private static readonly ConditionalWeakTable<GameLoop, UserInput> s_Inputs = [];

    extension(GameLoop loop)
    {
        /// <summary>What the person does, frame by frame; made when first asked for.</summary>
        public UserInput Input => s_Inputs.GetValue(loop, static l =>
        {
            var input = new UserInput();
            l.Attach(LoopPhase.Input, input.BeginFrame);
            return input;
        });
    }
}
