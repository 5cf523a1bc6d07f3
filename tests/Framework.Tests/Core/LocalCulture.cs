using System.Globalization;

namespace Framework.Tests.Core;

/// <summary>Gives the test another culture until it ends.</summary>
internal sealed class LocalCulture : IDisposable
{
    private readonly CultureInfo before = CultureInfo.CurrentCulture;

    public LocalCulture(string name) => CultureInfo.CurrentCulture = new CultureInfo(name);

    public void Dispose() => CultureInfo.CurrentCulture = before;
}
