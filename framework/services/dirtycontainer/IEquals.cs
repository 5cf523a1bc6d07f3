namespace zorv.dirtycontainer;

public interface IEquals<T>
{
    bool IsEquals(T t);
}
