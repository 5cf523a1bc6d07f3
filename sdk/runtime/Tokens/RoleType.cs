namespace Tavu;

/// <summary>What the backend lets the bearer of a token do.</summary>
public enum RoleType
{
    Anonymous = 0,
    Viewer = 1,
    Editor = 2,
    Operator = 3,
    Admin = 4,
    Forbidden = 0x40000000,
}
