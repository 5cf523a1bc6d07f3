namespace Tavu;

public delegate void ResponseCallback<T>(Response<T> resp);

public delegate void RawResponseCallback(string data);

public delegate void AnyResponseCallback(object? data);
