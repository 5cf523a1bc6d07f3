namespace zorv.resource;

/// <summary>Hands messages to a consumer; implemented by game code.</summary>
public interface IMailBox
{
    void Write(object msg);

    bool IsAlive();

    void Flush();

    void Close();
}
