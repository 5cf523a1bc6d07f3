namespace Tavu;

public enum DeviceType
{
    DeviceAPI = 1,
    DeviceWebview = 2,
    DeviceComputer = 3,
    DevicePhone = 4,
    DeviceTablet = 5,
    DeviceWatch = 6,
    DeviceTV = 7,

    /// <summary>The bound, no device itself.</summary>
    DeviceMax = 8,
}
