namespace Tavu.ProtocolBuffers;

/// <summary>
/// Elements for lists that hold some already, kept until the whole input is read. A record may come any number of times and is
/// merged; making its arrays anew each time would take quadratic time.
/// </summary>
internal sealed class MergedLists
{
    private readonly Dictionary<(object Owner, Delegate Setter), IPending> lists = [];

    private interface IPending
    {
        void Store();
    }

    public void Append<TOwner, T>(TOwner owner, T[] held, T[] added, Action<TOwner, T[]> setter)
        where TOwner : class
    {
        if (!lists.TryGetValue((owner, setter), out IPending? list))
        {
            lists[(owner, setter)] = list = new Pending<TOwner, T>(owner, setter, [.. held]);
        }

        ((Pending<TOwner, T>)list).Items.AddRange(added);
    }

    public void Store()
    {
        foreach (IPending list in lists.Values)
        {
            list.Store();
        }
    }

    private sealed record Pending<TOwner, T>(TOwner Owner, Action<TOwner, T[]> Setter, List<T> Items) : IPending
    {
        public void Store() => Setter(Owner, [.. Items]);
    }
}
