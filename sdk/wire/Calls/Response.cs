using Newtonsoft.Json;

namespace Tavu;

/// <summary>The result of every remote call, failed ones included.</summary>
public class Response<T>
{
    /// <summary>0 for success.</summary>
    [JsonProperty("code")]
    public int Code { get; set; }

    [JsonProperty("error")]
    public string? Error { get; set; }

    [JsonProperty("data")]
    public T? RawData { get; set; }

    /// <summary>0 marks a push.</summary>
    [JsonProperty("requestID")]
    public long RequestID { get; set; }

    /// <summary>The reply; throws when the call failed and brought none.</summary>
    [JsonIgnore]
    public T? Data =>
        RawData is not null || Code == 0 ? RawData : throw new ServiceException(Code, Error);
}
