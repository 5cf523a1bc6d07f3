using zorv.utils;

namespace battlelogic.clientframework;

/// <summary>A method that handles the client message which is its one parameter.</summary>
[AttributeUsage(AttributeTargets.Method)]
public class ClientMsgAttribute : Attribute
{
    /// <summary>The object's handlers by message class.</summary>
    public static Dictionary<Type, MethodCaller> CollectMethod(object ins) =>
        MsgMethods.Collect<ClientMsgAttribute>(ins, "client msg attribute method format error ");
}
