namespace Tavu;

/// <summary>A file on its way to the store or back. Disposing it releases its stream and its response.</summary>
public class FileStream : IDisposable
{
    /// <summary>A file to upload. Of a name that is a path, the last part is kept.</summary>
    public FileStream(Stream stream, string filename)
        : this(null, stream, filename, stream.Length)
    {
    }

    /// <summary>A downloaded file. Of a name that is a path, the last part is kept.</summary>
    public FileStream(HttpResponseMessage? responseMessage, Stream stream, string filename, long filesize = 0)
    {
        ResponseMessage = responseMessage;
        Stream = stream;
        Filesize = filesize;
        Filename = Path.GetFileName(filename);
    }

    public HttpResponseMessage? ResponseMessage { get; private set; }

    public Stream? Stream { get; private set; }

    /// <summary>In bytes; 0 for a downloaded file.</summary>
    public long Filesize { get; }

    public string Filename { get; }

    public void Dispose()
    {
        Stream?.Dispose();
        Stream = null;
        ResponseMessage?.Dispose();
        ResponseMessage = null;
        GC.SuppressFinalize(this);
    }
}
