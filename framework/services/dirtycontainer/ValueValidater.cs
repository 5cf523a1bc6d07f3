namespace zorv.dirtycontainer;

/// <summary>True accepts the value.</summary>
public delegate bool ValueValidater<T>(T t);
