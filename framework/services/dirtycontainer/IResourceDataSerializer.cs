namespace zorv.dirtycontainer;

/// <summary>Carries a change-tracked object over a wire or to a store, whole or by its changes only.</summary>
public interface IResourceDataSerializer<T>
{
    byte[] Serialize(T data);

    byte[] SerializeDirty(T data);

    void ClearDirty(T data);

    T Deserialize(byte[] data);

    void Merge(T obj, byte[] data);
}
