/*
 * Checks HashSignCheck and BattleSignCheck against a SHA-256 over the key's UTF-8 bytes followed
 * by the data, whether the data comes whole, in pieces, as a slice or as buffers.
 */
using System.Security.Cryptography;
using System.Text;
using nerith.zorv.utils;
using zorv.battlelogic;
using zorv.utils;

namespace Framework.Tests.Services;

public class SignatureTests
{
    /// <summary>
    /// The ü takes two bytes in UTF-8, so a one-byte encoding of the key would give another hash.
    /// </summary>
    private const string Key = "schlüssel";
    private static readonly byte[] data = [1, 2, 3, 4, 5];

    [Fact]
    public void ASignatureIsTheHashOfKeyAndDataHoweverTheyAreHandedIn()
    {
        byte[] sign = SHA256.HashData([.. Encoding.UTF8.GetBytes(Key), .. data]);
        Assert.Equal(sign, HashSignCheck.CreateSign(Key, data));
        Assert.Equal(sign, HashSignCheck.CreateSign(Key, data[..2], data[2..]));
        // Start 1 and length 5 leave out the nine at either end.
        Assert.Equal(sign, HashSignCheck.CreateSign(Key, [9, .. data, 9], 1, 5));
        Assert.Equal(sign, HashSignCheck.CreateSign(Key, [new BlockByteBuffer(data, 0, 3), new BlockByteBuffer(data, 3, 2)]));
        Assert.True(HashSignCheck.IsCheckOk(Key, sign, data, 0, 5));
        Assert.True(BattleSignCheck.IsCheckOk(Key, data, sign));

        Assert.False(BattleSignCheck.IsCheckOk("other", data, sign));
        Assert.False(BattleSignCheck.IsCheckOk(Key, data, sign[..31]));
        Assert.False(BattleSignCheck.IsCheckOk(Key, data, null));
        Assert.False(HashSignCheck.IsCheckOk(Key, sign, data, 0, 4));
        // Start 1 plus length 5 runs past the five bytes, which raises an error instead of
        // answering false.
        Assert.ThrowsAny<ArgumentException>(() => HashSignCheck.IsCheckOk(Key, sign, data, 1, 5));
    }
}
