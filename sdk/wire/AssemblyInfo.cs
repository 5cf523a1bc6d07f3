using System.Runtime.CompilerServices;

[assembly: InternalsVisibleTo("Tavu.Services")]
[assembly: InternalsVisibleTo("Tavu.Runtime")]
[assembly: InternalsVisibleTo("Sdk.Tests")]
