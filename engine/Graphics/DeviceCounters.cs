namespace Engine.Graphics;

/// <summary>What the graphics device has done since it was made, and what lives on it now.</summary>
public readonly record struct DeviceCounters(long Draws, long Instances, long StateChanges, long UploadedBytes, int LiveObjects);
