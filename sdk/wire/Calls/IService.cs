namespace Tavu;

/// <summary>Marks every generated service stub.</summary>
public interface IService;
