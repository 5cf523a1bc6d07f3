namespace Tavu;

/// <summary>The calls that wait: for their reply, or for a connection.</summary>
public partial class WebSocketServiceInvoker
{
    private readonly float mRequestTimeout = 10;
    private readonly Dictionary<long, PendingRequest> mPendingRequests = [];
    private readonly Queue<PendingRequest> mSendTasks = [];

    private void AddPending(long requestID, PendingRequest request)
    {
        lock (mPendingRequests)
        {
            mPendingRequests.Add(requestID, request);
        }
    }

    private PendingRequest? TakePending(long requestID)
    {
        lock (mPendingRequests)
        {
            if (mPendingRequests.Remove(requestID, out PendingRequest? request))
            {
                return request;
            }
        }

        Log($"received response but pending request not found: reqId: {requestID}");
        return null;
    }

    private void EnqueuePendingSendTask(PendingRequest request)
    {
        lock (mSendTasks)
        {
            mSendTasks.Enqueue(request);
        }

        // The connection may have opened, and its queue gone out, since another thread looked.
        if (IsOpened)
        {
            ExecutePendingSendTasks(canSend: true);
        }
    }

    /// <summary>Empties the send queue: what still has time is sent or canceled.</summary>
    private void ExecutePendingSendTasks(bool canSend)
    {
        PendingRequest[] requests;
        lock (mSendTasks)
        {
            requests = [.. mSendTasks];
            mSendTasks.Clear();
        }

        foreach (PendingRequest request in requests)
        {
            if (request.IsExpired)
            {
                Answer(request, TimeoutResponse);
            }
            else if (canSend)
            {
                SendQueued(request);
            }
            else
            {
                Answer(request, CanceledResponse);
            }
        }
    }

    private void CancelPendingRequests()
    {
        PendingRequest[] requests;
        lock (mPendingRequests)
        {
            requests = [.. mPendingRequests.Values];
            mPendingRequests.Clear();
        }

        foreach (PendingRequest request in requests)
        {
            Answer(request, CanceledResponse);
        }
    }

    private void CheckPendingRequestTimeout(float deltaTime)
    {
        List<PendingRequest>? expired = null;
        lock (mPendingRequests)
        {
            foreach ((long requestID, PendingRequest request) in mPendingRequests)
            {
                request.waitTime += deltaTime;
                if (request.IsExpired)
                {
                    mPendingRequests.Remove(requestID);
                    (expired ??= []).Add(request);
                }
            }
        }

        lock (mSendTasks)
        {
            for (int count = mSendTasks.Count; count > 0; count--)
            {
                PendingRequest request = mSendTasks.Dequeue();
                request.waitTime += deltaTime;
                if (request.IsExpired)
                {
                    (expired ??= []).Add(request);
                }
                else
                {
                    mSendTasks.Enqueue(request);
                }
            }
        }

        expired?.ForEach(request => Answer(request, TimeoutResponse));
    }

    private static void Answer(PendingRequest request, string text) => Guard(() => request.onReceived(text));

    private void SendQueued(PendingRequest request)
    {
        try
        {
            // An answer to another one may have closed the connection.
            Dispatch(request);
        }
        catch (Exception exception)
        {
            Guard(() => request.Fail(exception));
        }
    }

    /// <summary>One caller whose callback throws must not cost the others their answers.</summary>
    private static void Guard(Action answer)
    {
        try
        {
            answer();
        }
        catch (Exception exception)
        {
            Console.WriteLine(exception);
        }
    }
}
