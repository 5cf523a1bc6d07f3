namespace Framework.Tests;

public class AssemblyNameTests
{
    // Downloaded game modules bind to this name.
    [Fact]
    public void The_framework_is_found_by_its_assembly_name() =>
        Assert.NotNull(System.Reflection.Assembly.Load("nerithbase"));
}
