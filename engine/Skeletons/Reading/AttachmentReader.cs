/*
 * Builds one attachment from its object in the file: a clipping marker, a plain picture, or a mesh
 * made from a grid or from listed points. Read gets the points as fractions of the picture and
 * uses them twice, once placed in the slot's bone as vertices and once on each region as texture
 * coordinates. ReadWeights then converts the vertices into the spaces of the bones that move them.
 * The skeleton's regions and bones must be read before this runs. Named serves slots and
 * animations that refer to a finished attachment.
 */
using System.Numerics;

namespace Engine.Skeletons;

/// <summary>Reads what slots show. Points are parts of the picture's size, from its top left corner, until they are placed.</summary>
internal static class AttachmentReader
{
    private const int MaxGridCells = 256;

    /// <summary>
    /// Bottom left, top left, top right, bottom right, since y counts downwards here. A plain
    /// picture gets no triangles, so this order alone tells its corners apart.
    /// </summary>
    private static readonly Vector2[] s_Corners = [new(0, 1), new(0, 0), new(1, 0), new(1, 1)];

    public static Attachment Read(SkeletonReader skeleton, FilePlace place, string name, BoneSetup bone)
    {
        if (place.Get("clipping", false))
        {
            place.AllowOnly("clipping");
            return new ClippingAttachment(name);
        }

        // The chosen shape and source decide which members are allowed: points beside a grid, a
        // region beside a sequence, or weights on a plain picture are errors.
        string[] shape = place.Has("grid") ? ["grid", "weights"] : place.Has("points") ? ["points", "triangles", "weights"] : [];
        string[] source = place.Has("sequence") ? ["sequence", "fps"] : ["region"];
        place.AllowOnly([.. source, "pivot", "position", "rotation", "scale", "color", .. shape]);
        // Without a sequence there is one region, named by the member or else by the attachment
        // itself.
        AtlasRegion[] regions = [.. from region in place.Get<string[]>("sequence", [place.Get("region", name)])
                                    select place.Find(skeleton.Regions, "region", region, source[0])];
        float fps = place.Get("fps", 10f);
        if (regions.Length == 0 || fps <= 0)
        {
            throw place.Error("sequence", "A sequence needs at least one region, and more than 0 \"fps\".");
        }

        // The first region sets the size for the whole sequence. Regions of other sizes are
        // stretched over the same vertices.
        Vector2 size = regions[0].Size;
        (Vector2[] points, int[] triangles, int rowLength) =
            place.Has("grid") ? ReadGrid(place) : place.Has("points") ? ReadPoints(place, size) : (s_Corners, [], 1);
        // Applied from left to right: fractions to pixels, pivot to the origin, y turned upwards
        // and pixels to units, then the attachment's placement. With a picture of 200 x 100, the
        // default pivot and 100 pixels per unit, corner (0, 1) becomes (0, 100), (-100, 50) and
        // then (-1, -0.5).
        Matrix3x2 toBone = Matrix3x2.CreateScale(size)
            * Matrix3x2.CreateTranslation(-place.Get("pivot", size / 2))
            * Matrix3x2.CreateScale(new Vector2(1, -1) / skeleton.PixelsPerUnit)
            * skeleton.ReadPlacement(place).ToMatrix();
        Vector2[] vertices = [.. points.Select(point => Vector2.Transform(point, toBone))];
        AttachmentPicture[] pictures = [.. regions.Select(region => region.PictureAt(points))];
        Color color = place.Get("color", Color.White);
        if (shape.Length == 0)
        {
            return new RegionAttachment(name, vertices) { Color = color, Pictures = pictures, PicturesPerSecond = fps };
        }

        (int[] bones, Vector3[] influences) = place.Has("weights") ? ReadWeights(skeleton, place, bone, vertices, rowLength) : ([], []);
        return new MeshAttachment(name, vertices, triangles, bones, influences)
        {
            Color = color,
            Pictures = pictures,
            PicturesPerSecond = fps,
        };
    }

    /// <summary>The attachment that a member names; none for null.</summary>
    public static Attachment? Named(FilePlace place, string member, IEnumerable<Attachment> ofSlot) => place.Has(member)
        ? place.Find(ofSlot.ToDictionary(attachment => attachment.Name), "attachment", place.Need<string>(member), member)
        : null;

    private static (Vector2[] Points, int[] Triangles, int RowLength) ReadGrid(FilePlace place)
    {
        // The pattern matches exactly two numbers, so a shorter or longer list fails like one out
        // of range.
        if (place.Need<int[]>("grid") is not [> 0 and <= MaxGridCells and var columns, > 0 and <= MaxGridCells and var rows])
        {
            throw place.Error("grid", $"The numbers of columns and of rows are needed, each from 1 to {MaxGridCells}.");
        }

        // One more point than cells in each row. Points run row by row from the top left.
        int rowLength = columns + 1;
        Vector2[] points = [.. from row in Enumerable.Range(0, rows + 1)
                               from column in Enumerable.Range(0, rowLength)
                               select new Vector2(column, row) / new Vector2(columns, rows)];
        // Two triangles for each cell, both wound the same way. A grid of 2 x 1 has rows of 3
        // points: its first cell gives 3, 0, 4 and 0, 1, 4, its second 4, 1, 5 and 1, 2, 5.
        int[] triangles = [.. from row in Enumerable.Range(0, rows)
                              from column in Enumerable.Range(0, columns)
                              from corner in new[] { rowLength, 0, rowLength + 1, 0, 1, rowLength + 1 }
                              select (row * rowLength) + column + corner];
        return (points, triangles, rowLength);
    }

    private static (Vector2[] Points, int[] Triangles, int RowLength) ReadPoints(FilePlace place, Vector2 size)
    {
        // The file has these in pixels; as fractions they can go through the same steps as a grid.
        Vector2[] points = [.. place.Need<Vector2[]>("points").Select(point => point / size)];
        int[]?[] triangles = place.Need<int[]?[]>("triangles");
        // A null triangle fails the length test before its indices are looked at. The cast turns a
        // negative index into a huge one, so a single comparison covers both ends.
        int wrong = Array.FindIndex(triangles, triangle => triangle?.Length != 3 || triangle.Any(index => (uint)index >= points.Length));
        return wrong < 0
            ? (points, [.. triangles.SelectMany(triangle => triangle!)], 1)
            : throw place.Error("triangles", $"Triangle [{wrong}] needs three of the {points.Length} points, counted from 0.");
    }

    /// <summary>
    /// For each vertex, the first list gets the number of its bones and then their indices; the
    /// second gets one entry for each of those bones, with the position in that bone's space and
    /// the weight. Weights 1 and 3 on bones 3 and 5 give 2, 3, 5 and shares of 0.25 and 0.75.
    /// </summary>
    private static (int[] Bones, Vector3[] Influences) ReadWeights(
        SkeletonReader skeleton, FilePlace place, BoneSetup slotBone, Vector2[] vertices, int rowLength)
    {
        FilePlace[] entries = place.Items("weights");
        if (entries.Length != vertices.Length && entries.Length * rowLength != vertices.Length)
        {
            string orRows = rowLength > 1 ? $" or each of their {vertices.Length / rowLength} rows" : "";
            throw place.Error("weights", $"There are {entries.Length}, not one for each of the {vertices.Length} points{orRows}.");
        }

        List<int> bones = [];
        List<Vector3> influences = [];
        for (int i = 0; i < vertices.Length; i++)
        {
            // With one entry for each row, the whole row shares it: in rows of 3 points, vertex 7
            // uses entry 2.
            int index = entries.Length == vertices.Length ? i : i / rowLength;
            FilePlace entry = entries[index];
            float[] weights = [.. entry.Names.Select(entry.Need<float>)];
            float total = weights.Sum();
            // An entry without bones has a total of 0 and stops here before Min, which throws on
            // an empty array. Finite weights can still add up to infinity.
            if (total <= 0 || !float.IsFinite(total) || weights.Min() < 0)
            {
                throw place.Error("weights", $"Entry [{index}] needs a weight above 0, and none below.");
            }

            bones.Add(weights.Length);
            foreach ((string name, float weight) in entry.Names.Zip(weights))
            {
                BoneSetup bone = entry.Find(skeleton.Bones, "bone", name, name);
                if (!Matrix3x2.Invert(bone.World, out Matrix3x2 toBone))
                {
                    throw entry.Error(name, $"Nothing can be bound to \"{name}\": its scale is 0.");
                }

                bones.Add(bone.Index);
                // From the slot's bone to the skeleton, then into the weighted bone, both in the
                // setup pose. Dividing by the total makes the shares add up to 1.
                influences.Add(new Vector3(Vector2.Transform(vertices[i], slotBone.World * toBone), weight / total));
            }
        }

        return ([.. bones], [.. influences]);
    }
}
