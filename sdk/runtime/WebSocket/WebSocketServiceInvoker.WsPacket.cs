using Newtonsoft.Json;

namespace Tavu;

public partial class WebSocketServiceInvoker
{
    /// <summary>The JSON text frame that the client sends.</summary>
    public class WsPacket<T>
    {
        [JsonProperty("header")]
        public IDictionary<string, List<string>>? Header;

        [JsonProperty("path")]
        public string? Path;

        [JsonProperty("requestID")]
        public long RequestID;

        [JsonProperty("data")]
        public T? Data;
    }
}
