namespace Tavu;

/// <summary>Marks every generated message.</summary>
public interface IMessage;
