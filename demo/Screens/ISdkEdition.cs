namespace Demo;

/// <summary>An edition of the publisher's SDK, as far as its answers differ.</summary>
public interface ISdkEdition
{
    /// <summary>By request code; they take the place of the common rows.</summary>
    static virtual Dictionary<int, ResultRow> OwnResults => [];
}
