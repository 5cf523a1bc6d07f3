/*
 * The delegate form of an asynchronous command, finished when its task completes.
 */
namespace zorv.scheduler;

public delegate Task RunnableTask();
