namespace Tavu.Generator.Schema;

internal enum ScalarType
{
    Int32,
    Int64,
    UInt32,
    UInt64,
    Bool,
    Enum,
    Double,
    String,
    Bytes,
    Message,
}
