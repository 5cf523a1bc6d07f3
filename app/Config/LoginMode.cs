public enum LoginMode : byte
{
    Internal,
    Public,
}
