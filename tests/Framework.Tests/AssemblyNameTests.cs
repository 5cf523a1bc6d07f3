namespace Framework.Tests;

public class AssemblyNameTests
{
    // Downloaded game modules bind to this name.
    [Fact]
    public void TheFrameworkIsFoundByItsAssemblyName() =>
        Assert.NotNull(System.Reflection.Assembly.Load("nerithbase"));
}
