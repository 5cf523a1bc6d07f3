namespace zorv.simplejson;

/// <summary>Reads one member of an object.</summary>
public interface IMemberGetter
{
    object? GetMember(object? obj);
}
