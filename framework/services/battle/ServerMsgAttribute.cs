using zorv.utils;

namespace battlelogic.clientframework;

/// <summary>A method that handles the server message which is its one parameter.</summary>
[AttributeUsage(AttributeTargets.Method)]
public class ServerMsgAttribute : Attribute
{
    /// <inheritdoc cref="ClientMsgAttribute.CollectMethod"/>
    public static Dictionary<Type, MethodCaller> CollectMethod(object ins) =>
        MsgMethods.Collect<ServerMsgAttribute>(ins, "server msg attribute method format error ");
}
