using System.Runtime.CompilerServices;

[assembly: InternalsVisibleTo("Tavu.Runtime")]
