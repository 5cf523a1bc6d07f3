/*
 * Turns a command line into one packed version of a game. Run declares the options, and its action
 * builds a Game, which reads and checks the input, then gives it to a Release, which checks the
 * output folder and writes to it. PackException is the error type that both use for mistakes, and
 * Run names it to ToolCommand as the one to handle.
 */
using System.CommandLine;
using Tools;

namespace Packer;

internal static class Program
{
    /// <returns>The exit code.</returns>
    public static int Run(string[] arguments, TextWriter output, TextWriter errors)
    {
        var game = new Argument<string>("game")
        {
            Description = "The folder with GameConfig.json, PlayerSettings.json, content/remote/BUNDLE/ and content/packaged/BUNDLE/.",
        };
        Option<string[]> modules = Needed<string[]>("--modules", "folder", "Where the five built modules are; may be repeated.");
        var content = new Option<string[]>("--content")
        {
            HelpName = "folder",
            Description = "More content, laid out as the game's content/: what a build has made. May be repeated.",
        };
        Option<string> version = Needed<string>("--version", "number", "Such as 1.0.1; not below the game's AppVersion.");
        Option<string> release = Needed<string>("--output", "folder", "Gets app/ for the player and content/ for the web server.");
        Option<string> key = Needed<string>("--key", "file", "The game's private key, the same for all its versions.");
        var newKey = new Option<bool>("--new-key") { Description = "Makes the key first: only for a game's first version." };
        var replace = new Option<bool>("--replace")
        {
            Description = "Overwrites the version if it is in the output already: only for builds that no player gets.",
        };
        var command = new RootCommand("Packs and signs one version of a game, without hidden files. Earlier versions stay in the output.");
        command.Arguments.Add(game);
        // The array is typed as Option because the options differ in their value types.
        foreach (Option option in new Option[] { modules, content, version, release, key, newKey, replace })
        {
            command.Options.Add(option);
        }

        command.SetAction(given =>
        {
            // The Game must be complete before the Release is touched: a mistake in settings,
            // modules or content throws here, while the output and the key file are still
            // unchanged.
            var packed = new Game(
                given.GetRequiredValue(game), given.GetRequiredValue(version), given.GetRequiredValue(modules), given.GetValue(content)!);
            new Release(given.GetRequiredValue(release))
                .Add(packed, given.GetRequiredValue(key), given.GetValue(newKey), given.GetValue(replace));
            // Reported after Add has returned, so a run that fails prints neither these lines nor
            // the success message.
            foreach (string hidden in packed.Hidden)
            {
                output.WriteLine($"{hidden} is hidden and was left out.");
            }

            output.WriteLine($"Version {packed.Version} is packed in {given.GetRequiredValue(release)}.");
        });

        return ToolCommand.Run(command, arguments, output, errors, e => e is PackException);
    }

    private static int Main(string[] arguments) => Run(arguments, Console.Out, Console.Error);

    /// <summary>
    /// Required makes the parser report a missing option before the action runs, which is why the
    /// action can use GetRequiredValue.
    /// </summary>
    private static Option<T> Needed<T>(string name, string value, string description) =>
        new(name) { HelpName = value, Description = description, Required = true };
}
