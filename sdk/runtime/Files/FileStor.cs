using System.Diagnostics.CodeAnalysis;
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

    private readonly CancellationTokenSource disposal = new();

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
    /// <exception cref="ArgumentException">One of them is no absolute HTTP address.</exception>
    public FileStor(ServiceInvoker invoker, string? resID, string uploadURL, string downloadURL)
        : base(invoker, resID)
    {
        UploadURL = Join(uploadURL, nameof(uploadURL));
        DownloadURL = Join(downloadURL, nameof(downloadURL));

        string Join(string address, string name) => IsHttpAddress(address)
            ? $"{address.TrimEnd('/')}/{resID}"
            : throw new ArgumentException($"no usable address: '{address}'", name);
    }

    public HttpClient HttpClient { get; } =
        new(new SocketsHttpHandler { Proxy = new Engine.Net.SystemProxy() }) { Timeout = TimeSpan.FromMinutes(60) };

    public string UploadURL { get; private set; } = "";

    public string DownloadURL { get; private set; } = "";

    /// <summary>Asks the file service for the addresses, unless they are known.</summary>
    public async Task checkAndInitial()
    {
        if (UploadURL.Length > 0 && DownloadURL.Length > 0)
        {
            return;
        }

        string? endpoint = (await GetEndpoint()).Data?.Endpoint;
        if (!IsHttpAddress(endpoint))
        {
            throw new InvalidOperationException($"the file service named no usable endpoint: '{endpoint}'");
        }

        SetEndpoint(endpoint);
    }

    /// <exception cref="ServiceException">The store refused the request.</exception>
    public async Task<FileStream> DownloadFile(string filePath)
    {
        await checkAndInitial();
        using HttpRequestMessage request = NewRequest(HttpMethod.Post, DownloadURL);
        request.Content = new FormUrlEncodedContent([new("filePath", filePath)]);
        HttpResponseMessage response = await Send(request, wantsFile: true);
        if (response.StatusCode == HttpStatusCode.OK)
        {
            return new FileStream(response, await response.Content.ReadAsStreamAsync(), filePath);
        }

        using (response)
        {
            throw new ServiceException((int)response.StatusCode, await AnswerText.Read(response.Content));
        }
    }

    /// <summary>Answers with what the store says of the file. The handle's stream is closed.</summary>
    /// <exception cref="ServiceException">The store refused the file.</exception>
    public async Task<string?> UploadFile(string filePath, FileStream fileStream)
    {
        await checkAndInitial();
        await AskToUpload();

        using HttpRequestMessage request = NewRequest(HttpMethod.Post, UploadURL);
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
        using HttpResponseMessage response = await Send(request);
        string text = await AnswerText.Read(response.Content);
        if (response.StatusCode != HttpStatusCode.OK)
        {
            throw new ServiceException((int)response.StatusCode, text);
        }

        return ReadAnswer<string>(text).RawData;
    }

    public void Dispose()
    {
        disposal.Cancel();
        HttpClient.Dispose();
        GC.SuppressFinalize(this);
    }

    /// <summary>Finds a refusal before any byte of the file is sent.</summary>
    private async Task AskToUpload()
    {
        using HttpRequestMessage request = NewRequest(HttpMethod.Options, UploadURL);
        using HttpResponseMessage response = await Send(request);
        string text = await AnswerText.Read(response.Content);
        if (!response.IsSuccessStatusCode)
        {
            throw new ServiceException((int)response.StatusCode, text);
        }

        if (text.Length > 0)
        {
            ReadAnswer<object>(text);
        }
    }

    /// <summary>Receives the whole answer. Only a file may be larger than <see cref="ServiceInvoker.MaxReceivedBytes"/>.</summary>
    private async Task<HttpResponseMessage> Send(HttpRequestMessage request, bool wantsFile = false)
    {
        // The client's own time-out and disposal reach only as far as the headers.
        using var limit = CancellationTokenSource.CreateLinkedTokenSource(disposal.Token);
        limit.CancelAfter(HttpClient.Timeout);
        HttpResponseMessage response = await HttpClient.SendAsync(request, HttpCompletionOption.ResponseHeadersRead);
        int most = wantsFile && response.StatusCode == HttpStatusCode.OK ? Array.MaxLength : ServiceInvoker.MaxReceivedBytes;
        try
        {
            await response.Content.LoadIntoBufferAsync(most, limit.Token);
            return response;
        }
        catch (Exception exception)
        {
            response.Dispose();
            if (exception is HttpRequestException { HttpRequestError: HttpRequestError.ConfigurationLimitExceeded })
            {
                throw new ServiceException(500, $"[SDK] Response is larger than {most} bytes");
            }

            throw;
        }
    }

    private static bool IsHttpAddress([NotNullWhen(true)] string? text) =>
        Uri.TryCreate(text, UriKind.Absolute, out Uri? address) && address.Scheme is "http" or "https";

    private static Response<T> ReadAnswer<T>(string text)
    {
        Response<T> answer = JsonUtils.DeserializeObject<Response<T>>(text)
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
