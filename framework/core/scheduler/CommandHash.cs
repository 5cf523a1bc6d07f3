using System.Runtime.CompilerServices;
using zorv.utils;

namespace zorv.scheduler;

/// <summary>Pins commands to workers.</summary>
internal static class CommandHash
{
    /// <summary>
    /// Equal for delegates of one method and one target. A delegate's own hash code ignores the method, which would
    /// put all commands of an object, and all lambdas that capture nothing, on one worker.
    /// </summary>
    public static int Of(Delegate command) =>
        RuntimeHelpers.GetHashCode(command.Target) ^ command.Method.GetHashCode();

    /// <summary>The worker of a hash; without any workers an index that their array refuses.</summary>
    public static int WorkerIndex(int hash, int workerNum) => NumUtil.ToAbs(hash) % Math.Max(workerNum, 1);
}
