/*
 * Puts a client through 200,000 calls while its server delays answers, truncates frames, cuts
 * connections and restarts, and checks that each call is answered exactly once, that memory does
 * not creep up and that no outage lasts too long. Connect and Play run on one dedicated thread,
 * where Play issues calls, drives the client with Update and counts answers. Disturb runs beside
 * it and tells Play through healthySince that a disturbance is over. The server field changes at
 * each restart, so Disturb has to finish before the test disposes of the server.
 */
using System.Diagnostics;
using DevServer;
using DevServer.Gateway;
using Engine.Net;
using Tavu;
using Tavu.Scheme;

namespace Sdk.Tests.Runtime;

/// <summary>
/// A minute with the worst of backends, at ten times the speed. Started by
/// <c>artifacts/bin/Sdk.Tests/release/Sdk.Tests -explicit only -class Sdk.Tests.Runtime.SoakTests</c>.
/// </summary>
public sealed class SoakTests
{
    private const int Calls = 200_000;
    private const int InFlight = 64;
    private const float Speed = 10;
    private const string Route = "chatting.ChatBotService.GetBot";

    /// <summary>Seconds: 2 before a reconnect, and 6 more when the server leaves the new connection unanswered.</summary>
    private const double LongestOutage = 8;

    private readonly string token = JwtUtils.genClientJwtToken(LocalServer.AppKey, 1, 2, 0, 0, 1);
    /// <summary>
    /// Answers received for each call number; a lost call leaves 0 and a repeated answer gives 2.
    /// </summary>
    private readonly byte[] answers = new byte[Calls];
    private readonly SortedDictionary<int, int> codes = [];
    private readonly ClientServiceInvoker invoker = new();
    private LocalServer server = null!;
    private int made;
    private int answered;
    /// <summary>
    /// Counts finished disturbances and holds no time. Only Disturb writes it, one round after
    /// another, so no increment is lost; volatile lets the client's thread see the change.
    /// </summary>
    private volatile int healthySince;

    [Fact(Explicit = true)]
    public async Task EveryCallIsAnsweredOnce()
    {
        server = await Start(0);
        using var end = new CancellationTokenSource();
        Task disturbing = Task.CompletedTask;

        // The client lives on one thread, as in a game.
        await Task.Factory.StartNew(
            () =>
            {
                Connect();
                disturbing = Disturb(end.Token);
                Play();
            },
            TaskCreationOptions.LongRunning);
        // Stops the disturbance before the server is disposed of, or a restart could still put a
        // new server in its place.
        await end.CancelAsync();
        await disturbing;
        await server.DisposeAsync();
    }

    /// <summary>
    /// The process's first connection waits for code to be compiled; at ten times the speed that would look like an outage.
    /// </summary>
    private void Connect()
    {
        invoker.Attach(server.GatewayAddress, token);
        while (invoker.State != ConnState.Opened)
        {
            invoker.Update(0);
        }
    }

    private void Play()
    {
        var frame = Stopwatch.StartNew();
        double outage = 0.0;
        double longest = 0.0;
        int health = healthySince;
        var memory = new List<long>();
        while (answered < Calls)
        {
            // Tops up to 64 open calls before each update, so that a cut always has calls to hit
            // until the last ones are made.
            while (made < Calls && made - answered < InFlight)
            {
                Call(made++);
            }

            // Client time runs ten times as fast as the clock: a frame of 5 ms counts as 0.05 s,
            // and the 8 s allowed for an outage pass in 0.8 s.
            float elapsed = (float)frame.Elapsed.TotalSeconds * Speed;
            frame.Restart();
            invoker.Update(elapsed);

            // Starts again at zero when a disturbance has ended since the last frame, so that
            // several cuts in a row are not added up into one long outage.
            outage = invoker.State == ConnState.Opened || health != healthySince ? 0 : outage + elapsed;
            health = healthySince;
            longest = Math.Max(longest, outage);
            // Samples at every fifth of the calls, that is at 40,000, 80,000 and so on to 200,000.
            // The forced collection leaves garbage out of the figure, and the shift turns bytes
            // into KiB.
            if (answered >= Calls / 5 * (memory.Count + 1))
            {
                memory.Add(GC.GetTotalMemory(forceFullCollection: true) >> 10);
            }
        }

        TestContext.Current.TestOutputHelper!.WriteLine(
            $"answers by code: {string.Join(", ", codes)}; KiB in use: {string.Join(", ", memory)}; "
            + $"longest outage: {longest:F1} s");
        Assert.All(answers, count => Assert.Equal(1, count));
        // Compares with the first sample, not with the start, so that warming up is not taken for
        // a leak; 4096 KiB of growth are allowed.
        Assert.InRange(memory[^1], 0, memory[0] + 4096);
        Assert.InRange(longest, 0, LongestOutage);
        Assert.True(codes[0] > Calls / 2);
    }

    /// <summary>
    /// Spreads the calls over three ways of calling and two protocols. As 2 and 5 share no factor,
    /// each way that takes options meets both protocols within ten numbers.
    /// </summary>
    private void Call(int number)
    {
        var args = new GetBotArgs { BotId = number };
        var options = CallOptions.build(CallOptions.WithProtocol((Protocol)(number % 2)));
        switch (number % 5)
        {
            case 0:
                // The raw form hands over only text, so an empty one is counted as code -1 and any
                // other as 0.
                invoker.RawCallAsync(Route, JsonUtils.SerializeObject(args), text => Count(number, text.Length > 0 ? 0 : -1), null);
                break;
            case 1 or 2:
                // Running the continuation synchronously keeps Count on the thread that completes
                // the task; its counters have no lock.
                invoker.XCall<GetBotReply>(Route, args, options).ContinueWith(
                    call => Count(number, call.Result.Code), TaskContinuationOptions.ExecuteSynchronously);
                break;
            default:
                invoker.CallAsync<GetBotReply>(Route, args, response => Count(number, response.Code), options);
                break;
        }
    }

    private void Count(int number, int code)
    {
        answers[number]++;
        answered++;
        codes[code] = codes.GetValueOrDefault(code) + 1;
    }

    /// <summary>
    /// Used for the first start, with port 0, and for each restart, with the port in use before,
    /// since the client keeps the address it was attached to. Handler and spoiler must be set anew
    /// on every server.
    /// </summary>
    private async Task<LocalServer> Start(int port)
    {
        LocalServer started = await LocalServer.StartAsync(port);
        started.Services.On<GetBotArgs, GetBotReply>(Route, async (args, _) =>
        {
            // About one answer in fifty is held back by up to 29 ms, so that later calls can
            // overtake it.
            if (Random.Shared.Next(50) == 0)
            {
                await Task.Delay(Random.Shared.Next(30));
            }

            return new GetBotReply { Bot = new BotInfo { BotId = args.BotId } };
        });
        started.Gateway.OnSending = Spoil;
        return started;
    }

    private static WebSocketMessage? Spoil(WebSocketMessage frame)
    {
        // The connection's own records stay whole, or the outages could not be told from those of the client.
        if (Random.Shared.Next(500) != 0 || frame.Text.Contains("Ack"))
        {
            return frame;
        }

        // Keeps a random beginning that is at least one byte short: of 10 bytes, 0 to 9 remain.
        // With nothing left, null is returned in place of a frame.
        byte[] data = frame.Data[..Random.Shared.Next(frame.Data.Length)];
        return data.Length > 0 ? frame with { Data = data } : null;
    }

    private async Task Disturb(CancellationToken end)
    {
        for (int round = 1; !end.IsCancellationRequested; round++)
        {
            // Not cancelled by the end, so the task finishes normally instead of throwing; the
            // loop notices the end after the current round.
            await Task.Delay(Random.Shared.Next(1000), CancellationToken.None);
            // Seven rounds cut the connections, and every eighth restarts the server.
            if (round % 8 != 0)
            {
                foreach (GatewayConnection connection in server.Gateway.Connections)
                {
                    connection.Cut();
                }
            }
            else
            {
                // Read before the server goes, which must happen first to free the port for its
                // successor.
                int port = new Uri(server.Address).Port;
                await server.DisposeAsync();
                server = await Start(port);
            }

            healthySince++;
        }
    }
}
