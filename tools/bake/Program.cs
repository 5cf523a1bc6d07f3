/*
 * Turns a command line into one bake of a skeleton's animations. Run declares the options; its
 * action checks their values, builds a Film from the parsed skeleton and the frame rate, finds the
 * picture's name and lets BakedFiles write the result. A Rig is built for bone mode only. Failed
 * checks throw a BakeException through Require, and Run names that type and FormatException to
 * ToolCommand as the errors to handle.
 */
using System.CommandLine;
using Engine.Skeletons;
using Tools;

namespace Baker;

internal static class Program
{
    private const string Ending = ".skeleton.json";

    /// <returns>The exit code.</returns>
    public static int Run(string[] arguments, TextWriter output, TextWriter errors)
    {
        var skeleton = new Argument<string>("skeleton") { Description = $"The file NAME{Ending}." };
        var folder = new Option<string>("--output")
        {
            HelpName = "folder",
            Description = "Gets NAME.baked.json with its mesh, material and bytes. [default: the skeleton's folder]",
        };
        Option<string> mode = Usually("--mode", "vertex|bone", "vertex", "What is stored for each frame: every vertex, or every bone.");
        Option<int> fps = Usually("--fps", "number", 30, "Frames a second; the shader moves smoothly between them.");
        Option<int> mix = Usually("--mix", "milliseconds", 200, "How long one animation fades into the next, up to 1000.");
        var texture = new Option<string>("--texture")
        {
            HelpName = "name",
            Description = "The asset with the skeleton's pictures. [default: that of its page's material]",
        };
        var command = new RootCommand("Bakes a skeleton's animations into textures, for drawing thousands of it at once.")
        {
            skeleton, folder, mode, fps, mix, texture,
        };
        command.SetAction(given =>
        {
            string path = given.GetRequiredValue(skeleton);
            // The ending must match in exact case, because the output's name is made below by
            // cutting off that many characters unseen.
            Require(path.EndsWith(Ending, StringComparison.Ordinal), $"The name of \"{path}\" doesn't end with {Ending}.");
            Require(File.Exists(path), $"There is no file \"{path}\".");
            Require(given.GetValue(mode) is "vertex" or "bone", "--mode must be vertex or bone.");
            Require(given.GetValue(fps) > 0, "--fps must be at least 1.");
            Require(given.GetValue(mix) is >= 0 and <= 1000, "--mix must be from 0 to 1000.");

            var film = new Film(SkeletonData.Parse(File.ReadAllText(path), path), given.GetValue(fps));
            foreach (SlotSetup slot in film.Data.Slots.Where(slot => slot.DarkColor is not { R: 0, G: 0, B: 0 }))
            {
                errors.WriteLine($"warning: The dark colour of slot \"{slot.Name}\" isn't baked.");
            }

            string source = Path.GetDirectoryName(Path.GetFullPath(path))!;
            // The 14 characters of the ending are cut off, so art/hero.skeleton.json gives
            // hero.baked.
            string name = Path.GetFileName(path)[..^Ending.Length] + ".baked";
            // The Rig's constructor compares its poses with the film's and throws if four bones a
            // vertex can't reproduce them, so such a bake stops before Write is called.
            var files = new BakedFiles(film, given.GetValue(mode) == "bone" ? new Rig(film) : null);
            string picture = given.GetValue(texture) ?? PageTexture.Find(film.Page, source);
            // The option counts milliseconds and Write gets a thousandth of it: 200 becomes 0.2.
            files.Write(given.GetValue(folder) ?? source, name, picture, given.GetValue(mix) / 1000f);
            output.WriteLine($"{name}: {film.Frames.Count} frames of {film.Frames[0].Positions.Length} vertices.");
        });

        return ToolCommand.Run(command, arguments, output, errors, e => e is BakeException or FormatException);
    }

    private static int Main(string[] arguments) => Run(arguments, Console.Out, Console.Error);

    /// <summary>
    /// The factory supplies the usual value when the option is left out, so the action reads mode,
    /// fps and mix without a fallback.
    /// </summary>
    private static Option<T> Usually<T>(string name, string value, T usual, string description) =>
        new(name) { HelpName = value, Description = description, DefaultValueFactory = _ => usual };

    private static void Require(bool holds, string otherwise)
    {
        if (!holds)
        {
            throw new BakeException(otherwise);
        }
    }
}
