namespace zorv.dirtycontainer;

/// <summary>True selects the value.</summary>
public delegate bool EqualCheck<T>(T t);
