using Tavu;

namespace Sdk.Tests.Runtime;

/// <summary>Counts its updates and notes in which one a push came from the socket.</summary>
internal sealed class ArrivalProbe : ClientServiceInvoker
{
    public int Updates { get; private set; }

    public int Arrived { get; set; }

    public override void Update(float deltaTime)
    {
        Updates++;
        base.Update(deltaTime);
    }

    public override void Invoke(Action action)
    {
        Arrived = Arrived < 0 ? Updates : Arrived;
        base.Invoke(action);
    }
}
