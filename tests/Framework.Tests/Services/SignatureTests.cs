using System.Security.Cryptography;
using System.Text;
using nerith.zorv.utils;
using zorv.battlelogic;
using zorv.utils;

namespace Framework.Tests.Services;

public class SignatureTests
{
    private const string Key = "schlüssel";
    private static readonly byte[] Data = [1, 2, 3, 4, 5];

    [Fact]
    public void ASignatureIsTheHashOfKeyAndDataHoweverTheyAreHandedIn()
    {
        byte[] sign = SHA256.HashData([.. Encoding.UTF8.GetBytes(Key), .. Data]);
        Assert.Equal(sign, HashSignCheck.CreateSign(Key, Data));
        Assert.Equal(sign, HashSignCheck.CreateSign(Key, Data[..2], Data[2..]));
        Assert.Equal(sign, HashSignCheck.CreateSign(Key, [9, .. Data, 9], 1, 5));
        Assert.Equal(sign, HashSignCheck.CreateSign(Key, [new BlockByteBuffer(Data, 0, 3), new BlockByteBuffer(Data, 3, 2)]));
        Assert.True(HashSignCheck.IsCheckOk(Key, sign, Data, 0, 5));
        Assert.True(BattleSignCheck.IsCheckOk(Key, Data, sign));

        Assert.False(BattleSignCheck.IsCheckOk("other", Data, sign));
        Assert.False(BattleSignCheck.IsCheckOk(Key, Data, sign[..31]));
        Assert.False(BattleSignCheck.IsCheckOk(Key, Data, null));
        Assert.False(HashSignCheck.IsCheckOk(Key, sign, Data, 0, 4));
        Assert.ThrowsAny<ArgumentException>(() => HashSignCheck.IsCheckOk(Key, sign, Data, 1, 5));
    }
}
