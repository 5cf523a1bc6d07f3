/*
 * Computes and checks 32-byte signatures. Start opens a SHA-256 hash with the key's UTF-8 bytes,
 * and the CreateSign overloads append their data to it. IsCheckOk computes the signature again and
 * compares it with the given one.
 */
using System.Security.Cryptography;
using System.Text;
using zorv.utils;

namespace nerith.zorv.utils;

/// <summary>Signs data by the SHA-256 of a key followed by the data. Battle servers expect just this, not an HMAC.</summary>
public static class HashSignCheck
{
    public static byte[] CreateSign(string battleCryptKey, List<BlockByteBuffer> data)
    {
        using IncrementalHash hash = Start(battleCryptKey);
        // Order counts but block borders do not: blocks of 2 and 3 bytes sign like one of 5.
        foreach (BlockByteBuffer block in data)
        {
            hash.AppendData(block.Buffer, block.Offset, block.Length);
        }

        return hash.GetHashAndReset();
    }

    public static byte[] CreateSign(string battleCryptKey, params byte[][] data)
    {
        using IncrementalHash hash = Start(battleCryptKey);
        foreach (byte[] part in data)
        {
            hash.AppendData(part);
        }

        return hash.GetHashAndReset();
    }

    public static byte[] CreateSign(string battleCryptKey, byte[] data, int offset, int len)
    {
        using IncrementalHash hash = Start(battleCryptKey);
        hash.AppendData(data, offset, len);
        return hash.GetHashAndReset();
    }

    /// <summary>
    /// A null dataSign becomes an empty span, whose length differs from 32, so the answer is false.
    /// The comparison's time does not tell where the bytes differ.
    /// </summary>
    public static bool IsCheckOk(string battleCryptKey, byte[]? dataSign, byte[] data, int offset, int len) =>
        CryptographicOperations.FixedTimeEquals(CreateSign(battleCryptKey, data, offset, len), dataSign);

    private static IncrementalHash Start(string battleCryptKey)
    {
        byte[] key = Encoding.UTF8.GetBytes(battleCryptKey);
        var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        hash.AppendData(key);
        // The caller owns the hash and must dispose it.
        return hash;
    }
}
