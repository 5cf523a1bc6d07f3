namespace battlelogic.clientframework;

/// <summary>The connection to a battle server, which the game supplies.</summary>
public interface INetClient
{
    /// <summary>Receives each message.</summary>
    OnNetMsg? MsgCallback { get; set; }

    /// <summary>Receives the events of the connection.</summary>
    OnNetEvent? EventCallback { get; set; }

    bool Connected { get; }

    void Tick(int ms);

    void Close();

    void Connect();

    void Send(object msg);
}

public delegate void OnNetMsg(object msg);

public delegate void OnNetEvent(NetClientEvent e);
