namespace battlelogic.clientframework;

/// <summary>Routes each message to the handler of exactly its class.</summary>
public class MsgProcessors
{
    private readonly Dictionary<Type, Action<object>> processors = [];

    public void RegisterMsgProcessor(Type msgType, Action<object> processor) => processors.Add(msgType, processor);

    /// <returns>Whether there was a handler.</returns>
    public bool ProcessMsg(object msg)
    {
        if (!processors.TryGetValue(msg.GetType(), out Action<object>? processor))
        {
            return false;
        }

        processor(msg);
        return true;
    }
}
