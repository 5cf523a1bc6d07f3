/*
 * Links a battle to its connection: Init directs incoming messages to Receive, which offers them
 * to msgProcessors, and Uninit swaps in a callback that only logs them. Tick drives the
 * connection, and WriteCommand sends through it.
 */
using zorv.framework;
using zorv.ioc;
using zorv.log;

namespace battlelogic.clientframework;

/// <summary>A battle whose state the server sends: messages of the connection go to their handlers.</summary>
public class ClientBattleSpaceStateSync(MsgProcessors msgProcessors) : IClientBattleSpace, IInitializer
{
    private static readonly FieldLogger log = FieldLogger.Guarded(nameof(ClientBattleSpaceStateSync));
    private static readonly OnNetMsg discard =
        msg => log.Error().With("type", msg.GetType().FullName).Log("discard net command");

    /// <summary>
    /// Null after construction; it must be injected before Init, Tick or WriteCommand is called.
    /// </summary>
    [Autowired]
    private readonly INetClient netClient = null!;

    public void Init() => netClient.MsgCallback = Receive;

    /// <summary>Drops what still arrives.</summary>
    public void Uninit() => netClient.MsgCallback = discard;

    public void Tick(int ms) => netClient.Tick(ms);

    public void WriteCommand(object msg)
    {
        netClient.Send(msg);
        log.Debug().With("type", msg.GetType()).Log("send net message");
    }

    private void Receive(object msg)
    {
        string? type = msg.GetType().FullName;
        log.Debug().With("type", type).Log("start process net command");
        if (msgProcessors.ProcessMsg(msg))
        {
            log.Debug().With("type", type).Log("finish process net command");
        }
        else
        {
            // A message without a processor is logged and dropped, and the connection goes on.
            log.Warn().With("type", type).Log("missing message processor");
        }
    }
}
