/*
 * Turns a film into one byte array, with the writer itself as the buffer, so that AstcEncoder can
 * write into it too. The order of the writes in Of is the format: animations, the texture of
 * positions or bones, then the attack bone, colours and UVs, each of these three behind a flag.
 * Nothing is tagged, so a change of order or type here needs the same change in the reader.
 */
using System.Numerics;
using Engine.Graphics;
using Engine.Skeletons;
using Skeleton.Gpu;

namespace Baker;

/// <summary>Writes what <see cref="SkeletonGpuData"/> reads, with the textures laid out as the head of Skeleton.glsl tells.</summary>
internal sealed class BakedBytes() : BinaryWriter(new MemoryStream())
{
    /// <summary>The longest side of a texture that every desktop graphics card supports.</summary>
    public const int MostTexels = 8192;

    /// <param name="film">What is baked.</param>
    /// <param name="rig">None for vertex animation.</param>
    public static byte[] Of(Film film, Rig? rig)
    {
        using var bytes = new BakedBytes();
        bytes.WriteAll(film.Animations, bytes.WriteAnimation);
        // One row for each frame. A rig gives two texels for each matrix; without one, each vertex
        // gives one texel.
        bytes.WriteHalves([.. film.Frames.Select(frame => rig?.MovesIn(frame).SelectMany(ToTexels) ?? frame.Positions.Select(ToTexel))]);
        BoneSetup? attack = film.Data.Bones.FirstOrDefault(bone => bone.Name == "attack");
        // Without a bone of this name only the flag is written, and the lambda that relies on
        // attack doesn't run.
        bytes.WriteIf(attack != null, () => bytes.WriteAll(film.Frames, frame => bytes.WriteMatrix(frame.Bones[attack!.Index])));
        bytes.WriteIf(film.ChangesColors, () => bytes.WriteColors(film));
        bytes.WriteIf(film.ChangesUvs, () => bytes.WriteHalves([.. film.Frames.Select(frame => frame.Uvs.Select(ToTexel))]));
        return ((MemoryStream)bytes.BaseStream).ToArray();
    }

    /// <summary>The point rounded to 16-bit floats in xy, and the rounding error in zw.</summary>
    private static Vector4 ToTexel(Vector2 point)
    {
        // Between 512 and 1024 a 16-bit float has steps of 0.5: 1000.3 becomes 1000.5, and the
        // error of -0.2 goes into zw. The sum of both is far closer to the point than one half
        // could be.
        var rough = new Vector2((float)(Half)point.X, (float)(Half)point.Y);
        return new Vector4(rough, point.X - rough.X, point.Y - rough.Y);
    }

    private static Vector4[] ToTexels(Matrix3x2 move) => [new(move.M11, move.M12, move.M21, move.M22), ToTexel(move.Translation)];

    private void WriteAnimation(Animation animation)
    {
        Write(animation.name);
        Write(animation.frameOffset);
        Write(animation.frameCount);
        Write(animation.fps);
        WriteAll(animation.events ?? [], e =>
        {
            Write(e.time);
            Write(e.name);
            Write(e.intValue);
            Write(e.floatValue);
            WriteIf(e.stringValue != null, () => Write(e.stringValue!));
        });
    }

    /// <summary>
    /// First the three factors for x, then those for y: x' = x * M11 + y * M21 + M31.
    /// </summary>
    private void WriteMatrix(Matrix3x2 matrix) =>
        Array.ForEach([matrix.M11, matrix.M21, matrix.M31, matrix.M12, matrix.M22, matrix.M32], Write);

    /// <summary>
    /// The width is taken from the first row, so all rows must be equally long. There is a first
    /// row because a film has at least one frame.
    /// </summary>
    private void WriteHalves(IEnumerable<Vector4>[] rows)
    {
        WriteTextureHead(rows[0].Count(), rows.Length, bytesPerTexel: 8);
        foreach (float value in rows.SelectMany(row => row).SelectMany(texel => new[] { texel.X, texel.Y, texel.Z, texel.W }))
        {
            // Values from 65520 up round to infinity as a Half, and would spoil the picture
            // without a word.
            Write(Half.IsFinite((Half)value) ? (Half)value : throw new BakeException("The skeleton is too large for 16-bit floats."));
        }
    }

    private void WriteColors(Film film)
    {
        // Each piece in each frame takes a block of 4 x 4 texels in 16 bytes, hence one byte per
        // texel. So a film that changes colours can have only 8192 / 4 = 2048 frames.
        WriteTextureHead(film.Pieces.Length * AstcEncoder.BlockSide, film.Frames.Count * AstcEncoder.BlockSide, bytesPerTexel: 1);
        foreach (Color32 color in film.Frames.SelectMany(frame => frame.Colors))
        {
            AstcEncoder.WriteBlock(this, color);
        }
    }

    private void WriteTextureHead(int width, int height, int bytesPerTexel)
    {
        if (Math.Max(width, height) > MostTexels)
        {
            // The height grows with the frames and the width with what is in each frame, so only
            // the first is helped by a lower rate.
            string advice = height > MostTexels ? "lower --fps" : "the skeleton needs fewer vertices";
            throw new BakeException($"A texture would have {width} x {height} texels, and a side can have {MostTexels}: {advice}.");
        }

        Write(width);
        Write(height);
        // Can't overflow after the check: 8192 * 8192 * 8 is 2^29.
        Write(width * height * bytesPerTexel);
    }

    private void WriteAll<T>(IReadOnlyList<T> items, Action<T> write)
    {
        Write(items.Count);
        foreach (T item in items)
        {
            write(item);
        }
    }

    private void WriteIf(bool isThere, Action write)
    {
        Write(isThere);
        if (isThere)
        {
            write();
        }
    }
}
