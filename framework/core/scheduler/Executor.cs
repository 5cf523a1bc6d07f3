namespace zorv.scheduler;

/// <returns>Whether the command was accepted.</returns>
public delegate bool Executor(Runnable command);
