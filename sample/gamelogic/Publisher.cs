/*
 * Turns the SDK's callbacks into tasks for login, exit and sharing. A public method gives Ask a
 * request; Ask passes it an Answer, which is both the SDK's callback and the source of the awaited
 * task. The SDK's call of onQXSDKResult completes that task with data, or with null for a refusal.
 * Only LogIn limits its wait and tries again.
 */
using Engine;
using GameLogicProto;
using GameProtocol;
using static QXSDKHelper;

namespace GameLogic;

/// <summary>Asks the publisher's SDK and waits for its answer, which comes on another thread.</summary>
public static class Publisher
{
    private static readonly TimeSpan s_Patience = TimeSpan.FromSeconds(5);

    public static async Task<Account> LogIn()
    {
        while (true)
        {
            try
            {
                // A timeout abandons this Answer, and the loop asks with a new one. A refusal
                // leaves LogIn, since only TimeoutException is caught.
                string data = await Ask(login, QXSDKConst.REQ_LOGIN).WaitAsync(s_Patience)
                    ?? throw new InvalidOperationException("The login was refused.");
                var answer = LoginAnswer.Read(data);
                return new Account(long.Parse(answer.AccountId), answer.Account);
            }
            catch (TimeoutException)
            {
                EngineConsole.Warning(
                    "The login's answer went to somebody else, as after a click on the launch screen's link; the game asks again.");
            }
        }
    }

    /// <summary>Whether the player has agreed to leave.</summary>
    public static async Task<bool> Exit() => await Ask(exit, QXSDKConst.REQ_EXIT) != null;

    public static async Task<bool> Share(QXSDKShareContent content) =>
        await Ask(callback => share(content, callback), QXSDKConst.REQ_SHARE) != null;

    /// <summary>The result's data, or none when the request was refused.</summary>
    private static Task<string?> Ask(Action<IQXSDKEngineCallback> request, int requestCode)
    {
        var answer = new Answer(requestCode);
        request(answer);
        return answer.Task;
    }

    /// <summary>
    /// RunContinuationsAsynchronously keeps the awaiting code from running inside the SDK's
    /// callback.
    /// </summary>
    private sealed class Answer(int request)
        : TaskCompletionSource<string?>(TaskCreationOptions.RunContinuationsAsynchronously), IQXSDKEngineCallback
    {
        public void onQXSDKResult(int requestCode, int resultCode, string? resultData)
        {
            if (requestCode == request)
            {
                // Success without data becomes an empty string, because Exit and Share take null
                // for a refusal. The first result stays; a repeated one changes nothing.
                TrySetResult(resultCode == QXSDKConst.RET_OK ? resultData ?? "" : null);
            }
        }

        public void onQXSDKResult(string requestCode, int resultCode, string? resultData)
        {
        }
    }
}
