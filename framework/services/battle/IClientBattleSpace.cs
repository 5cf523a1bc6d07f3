namespace battlelogic.clientframework;

/// <summary>A battle as its client sees it.</summary>
public interface IClientBattleSpace
{
    void WriteCommand(object msg);

    void Tick(int ms);
}
