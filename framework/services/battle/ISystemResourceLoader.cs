namespace battlelogic.system;

/// <summary>Loads named resources, which come in named groups. The game supplies it.</summary>
public interface ISystemResourceLoader
{
    byte[] ReloadResource(string group, string name);

    Dictionary<string, byte[]> ReloadGroupResources(string group);

    Dictionary<string, Dictionary<string, byte[]>> ReloadAllResources();

    Dictionary<string, byte[]> LoadResources(string group);

    byte[] LoadResource(string group, string name);
}
