using System.Globalization;
using System.Net;
using System.Net.Http.Headers;
using Tavu.Scheme;

namespace Tavu;

/// <summary>Uploads files to the backend's store and downloads them. It owns an HTTP client: dispose it.</summary>
public class FileStor : FileService, IDisposable
{
    private const string UploadRoute = "/file.FileService.UploadFile/";
    private const string DownloadRoute = "/file.FileService.DownloadFile/";

    /// <summary>
    /// A store at the invoker's own address, or, behind a WebSocket invoker, at the one that the file service names.
    /// </summary>
    public FileStor(ServiceInvoker invoker, string? resID)
        : base(invoker, resID)
    {
        if (invoker.URL is { } url && (url.StartsWith("http://", StringComparison.Ordinal)
            || url.StartsWith("https://", StringComparison.Ordinal)))
        {
            SetEndpoint(url);
        }
    }

    /// <summary>A store at the given addresses, which the resource id ends.</summary>
    public FileStor(ServiceInvoker invoker, string? resID, string uploadURL, string downloadURL)
        : base(invoker, resID)
    {
        UploadURL = $"{uploadURL.TrimEnd('/')}/{resID}";
        DownloadURL = $"{downloadURL.TrimEnd('/')}/{resID}";
    }

    public HttpClient HttpClient { get; } = new() { Timeout = TimeSpan.FromMinutes(60) };

    public string UploadURL { get; private set; } = "";

    public string DownloadURL { get; private set; } = "";

    /// <summary>Asks the file service for the addresses, unless they are known.</summary>
    public async Task checkAndInitial()
    {
        if (UploadURL.Length > 0 && DownloadURL.Length > 0)
        {
            return;
        }

        var endpoint = (await GetEndpoint()).Data?.Endpoint;
        if (!Uri.TryCreate(endpoint, UriKind.Absolute, out var address)
            || (address.Scheme != Uri.UriSchemeHttp && address.Scheme != Uri.UriSchemeHttps))
        {
            throw new InvalidOperationException($"the file service named no usable endpoint: '{endpoint}'");
        }

        SetEndpoint(endpoint);
    }

    /// <exception cref="ServiceException">The store refused the request.</exception>
    public async Task<FileStream> DownloadFile(string filePath)
    {
        await checkAndInitial();
        using var request = NewRequest(HttpMethod.Post, DownloadURL);
        request.Content = new FormUrlEncodedContent([new("filePath", filePath)]);
        var response = await HttpClient.SendAsync(request);
        if (response.StatusCode == HttpStatusCode.OK)
        {
            return new FileStream(response, await response.Content.ReadAsStreamAsync(), filePath);
        }

        using (response)
        {
            throw new ServiceException((int)response.StatusCode, await response.Content.ReadAsStringAsync());
        }
    }

    /// <summary>Answers with what the store says of the file. The handle's stream is closed.</summary>
    /// <exception cref="ServiceException">The store refused the file.</exception>
    public async Task<string?> UploadFile(string filePath, FileStream fileStream)
    {
        await checkAndInitial();
        await AskToUpload();

        using var request = NewRequest(HttpMethod.Post, UploadURL);
        request.Content = new MultipartFormDataContent
        {
            { new StringContent(filePath), "filePath" },
            { new StringContent(fileStream.Filesize.ToString(CultureInfo.InvariantCulture)), "fileSize" },
            {
                new StreamContent(fileStream.Stream ?? throw new ObjectDisposedException(nameof(FileStream))),
                "file",
                // A quote would end the name; browsers write it so too.
                fileStream.Filename.Replace("\"", "%22")
            },
        };
        using var response = await HttpClient.SendAsync(request);
        var text = await response.Content.ReadAsStringAsync();
        if (response.StatusCode != HttpStatusCode.OK)
        {
            throw new ServiceException((int)response.StatusCode, text);
        }

        return ReadAnswer<string>(text).RawData;
    }

    public void Dispose()
    {
        HttpClient.Dispose();
        GC.SuppressFinalize(this);
    }

    /// <summary>Finds a refusal before any byte of the file is sent.</summary>
    private async Task AskToUpload()
    {
        using var request = NewRequest(HttpMethod.Options, UploadURL);
        using var response = await HttpClient.SendAsync(request);
        var text = await response.Content.ReadAsStringAsync();
        if (!response.IsSuccessStatusCode)
        {
            throw new ServiceException((int)response.StatusCode, text);
        }

        if (text.Length > 0)
        {
            ReadAnswer<object>(text);
        }
    }

    private static Response<T> ReadAnswer<T>(string text)
    {
        var answer = JsonUtils.DeserializeObject<Response<T>>(text)
            ?? throw new InvalidDataException("the file store sent an empty answer");
        return answer.Code == 0 ? answer : throw new ServiceException(answer.Code, answer.Error);
    }

    private HttpRequestMessage NewRequest(HttpMethod method, string address) => new(method, address)
    {
        Headers = { Authorization = new AuthenticationHeaderValue("Bearer", Invoker.Token) },
    };

    private void SetEndpoint(string address)
    {
        address = address.TrimEnd('/');
        UploadURL = address + UploadRoute + ResID;
        DownloadURL = address + DownloadRoute + ResID;
    }
}
