namespace Packer;

internal static class Paths
{
    /// <summary>Whether the text means the same as a file's name and as a part of an address, on every system.</summary>
    public static bool IsPlainName(string text) => text.Trim('.').Length > 0 && text.All(c => char.IsLetterOrDigit(c) || "-_.".Contains(c));

    /// <summary>Whether the path is the folder or lies in it, by whatever links either is reached.</summary>
    public static bool IsWithin(string path, string folder)
    {
        string way = Path.GetRelativePath(Resolve(folder), Resolve(path));
        return !Path.IsPathRooted(way) && way.Split(Path.DirectorySeparatorChar)[0] != "..";
    }

    private static string Resolve(string path)
    {
        var place = new DirectoryInfo(Path.TrimEndingDirectorySeparator(Path.GetFullPath(path)));
        if (place.Parent == null)
        {
            return place.FullName;
        }

        place = new DirectoryInfo(Path.Combine(Resolve(place.Parent.FullName), place.Name));
        return place.LinkTarget == null ? place.FullName : Resolve(place.ResolveLinkTarget(returnFinalTarget: true)!.FullName);
    }
}
