/*
 * The delegate form of a synchronous command, finished when it returns.
 */
namespace zorv.scheduler;

public delegate void Runnable();
