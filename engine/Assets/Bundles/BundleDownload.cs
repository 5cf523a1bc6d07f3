using System.Security.Cryptography;
using Engine.Net;

namespace Engine.Assets;

/// <summary>Downloads a bundle with retries for stalls, dropped connections and busy servers, and hashes it on the way.</summary>
internal static class BundleDownload
{
    private const int SilenceSeconds = 15;

    private static readonly TimeSpan[] s_Pauses = [TimeSpan.FromSeconds(0.5), TimeSpan.FromSeconds(2)];

    /// <summary>Fills the stream with the checked bundle.</summary>
    /// <exception cref="HttpRequestException">The download failed.</exception>
    /// <exception cref="UnsafeContentException">The download's hash doesn't match.</exception>
    /// <exception cref="IOException">Writing to the stream failed.</exception>
    public static async Task Into(Stream content, BundleLocation location, CancellationToken closing)
    {
        for (int attempt = 0; await Attempt(content, location, closing) is { } passingFault; attempt++)
        {
            if (attempt == s_Pauses.Length)
            {
                throw new HttpRequestException($"{location.InternalId}: {passingFault}");
            }

            EngineConsole.Warning($"{location.InternalId} is tried again: {passingFault}");
            await Task.Delay(s_Pauses[attempt], closing);
            content.SetLength(0);
        }
    }

    /// <returns>Null on success; otherwise a transient error that is worth a retry.</returns>
    private static async Task<string?> Attempt(Stream content, BundleLocation location, CancellationToken closing)
    {
        using var hash = SHA256.Create();
        using var hashing = new CryptoStream(content, hash, CryptoStreamMode.Write, leaveOpen: true);
        using WebRequest request = SafeAddress.Get(location.InternalId);
        request.Destination = hashing;
        request.MaxResponseBytes = location.Size;
        request.SilenceSeconds = SilenceSeconds;
        using (closing.Register(request.Abort))
        {
            await request.Send().Task;
        }

        closing.ThrowIfCancellationRequested();
        switch (request.Outcome)
        {
            // Without a Content-Length, a dropped connection looks like the end of the body.
            case WebRequestOutcome.Success when content.Length < location.Size:
                return $"Only {content.Length} of {location.Size} bytes came";
            case WebRequestOutcome.Success:
                hashing.FlushFinalBlock();
                Bundle.Check(hash.Hash!, location);
                return null;
            case WebRequestOutcome.ConnectionError or WebRequestOutcome.TimedOut:
            case WebRequestOutcome.StatusError when request.ResponseCode is 408 or 429 or >= 500:
                return request.Error;
            case WebRequestOutcome.WriteError:
                throw new IOException(request.Error);
            default:
                throw new HttpRequestException($"{location.InternalId}: {request.Error}");
        }
    }
}
