namespace Engine;

/// <summary>Settings of a game as an asset: a class with stored fields, and a packaged JSON file that sets them.</summary>
public abstract class ConfigurationAsset : EngineObject;
