namespace Baker;

/// <summary>
/// A mesh has one triangle order for all frames. So a piece that is sometimes behind and sometimes in front of another is in
/// the mesh twice, and each frame shows the copy that is in the right place.
/// </summary>
internal static class PieceOrder
{
    /// <summary>A short list of pieces that contains each frame's draw order as a subsequence.</summary>
    public static Piece[] Merge(Piece[][] frames)
    {
        Piece[] row = [.. frames.SelectMany(frame => frame).Distinct().OrderBy(piece => piece.Slot.Setup.Index)];
        foreach (Piece[] frame in frames)
        {
            if (Find(frame, row).Count < frame.Length)
            {
                row = Weave(row, frame);
            }
        }

        return [.. frames.SelectMany(frame => Find(frame, row)).Distinct().Order().Select(place => row[place])];
    }

    /// <summary>The places of a frame's pieces in the row, as far as they are there.</summary>
    public static List<int> Find(Piece[] frame, Piece[] row)
    {
        List<int> places = [];
        for (int place = 0; place < row.Length && places.Count < frame.Length; place++)
        {
            if (row[place] == frame[places.Count])
            {
                places.Add(place);
            }
        }

        return places;
    }

    // The shortest row that holds both: their longest common subsequence stands in it only once.
    private static Piece[] Weave(Piece[] a, Piece[] b)
    {
        int[,] common = new int[a.Length + 1, b.Length + 1];
        for (int i = a.Length - 1; i >= 0; i--)
        {
            for (int j = b.Length - 1; j >= 0; j--)
            {
                common[i, j] = a[i] == b[j] ? common[i + 1, j + 1] + 1 : Math.Max(common[i + 1, j], common[i, j + 1]);
            }
        }

        List<Piece> woven = [];
        (int inA, int inB) = (0, 0);
        while (inA < a.Length && inB < b.Length)
        {
            if (a[inA] == b[inB])
            {
                woven.Add(a[inA++]);
                inB++;
            }
            else
            {
                woven.Add(common[inA + 1, inB] >= common[inA, inB + 1] ? a[inA++] : b[inB++]);
            }
        }

        return [.. woven, .. a[inA..], .. b[inB..]];
    }
}
