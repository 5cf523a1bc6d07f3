namespace Tavu.ProtocolBuffers;

public class StreamRead(Stream baseStream) : PositionStream(baseStream);
