namespace zorv.ioc;

/// <summary>The bean exists only when every test that is given holds.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Method)]
public class ConditionAttribute : Attribute
{
    /// <summary>A property of this key exists.</summary>
    public string? OnValue { get; set; }

    /// <summary>A bean of this name exists.</summary>
    public string? OnName { get; set; }

    /// <summary>A bean of this type exists.</summary>
    public Type? OnType { get; set; }

    public AutowiredScope Scope { get; set; }

    public static ICondition? MakeCondition(ConditionAttribute? conn)
    {
        if (conn is null)
        {
            return null;
        }

        var condition = new CompoundCondition();
        if (conn.OnValue is not null)
        {
            condition.AddCondition(new OnValueCondition(conn.OnValue, conn.Scope));
        }

        if (conn.OnName is not null)
        {
            condition.AddCondition(new OnNameCondition(conn.OnName, conn.Scope));
        }

        if (conn.OnType is not null)
        {
            condition.AddCondition(new OnTypeCondition(conn.OnType, conn.Scope));
        }

        return condition;
    }
}
