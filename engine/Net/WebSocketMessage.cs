using System.Text;

namespace Engine.Net;

/// <summary>One whole message; a text one holds its UTF-8 bytes.</summary>
public readonly record struct WebSocketMessage(byte[] Data, bool IsText)
{
    public string Text => Encoding.UTF8.GetString(Data);
}
