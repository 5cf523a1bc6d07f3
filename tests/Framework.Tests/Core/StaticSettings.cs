namespace Framework.Tests.Core;

/// <summary>For tests that change process-wide settings: clock, time zone, console, log buffer. They run alone.</summary>
[CollectionDefinition(Name, DisableParallelization = true)]
public class StaticSettings
{
    public const string Name = "Static settings";
}
