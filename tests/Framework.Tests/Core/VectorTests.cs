using zorv.exception;
using zorv.math;

namespace Framework.Tests.Core;

public class VectorTests
{
    [Fact]
    public void GridPlacesScaleThroughSinglePrecisionAndDropTheFraction()
    {
        Assert.Equal(new Vec2(2, -2), new Vec2(5, -5) * 0.5f);
        Assert.Equal(new Vec2(3, 4), new Vec2(7, 9) / 2);
        Assert.Equal(new Vec2(16777216, 0), 1 * new Vec2(16777217, 0));
        Assert.Equal(new Vec2(2, -2), Vec2.Lerp(new Vec2(0, 0), new Vec2(10, -10), 0.25f));
        Assert.Equal(new Vec2(int.MinValue, 0), Vec2.Add(new Vec2(int.MaxValue, 0), new Vec2(1, 0)));
        Assert.Equal(new Vec2(2, -1), Vec2.Subtract(new Vec2(3, 0), new Vec2(1, 1)));
    }

    [Fact]
    public void GridPlacesHaveLengthTextAndHash()
    {
        using var culture = new LocalCulture("sv-SE");
        var vec = new Vec2(3, -3);
        vec.Offset(new Vec2(0, -1));
        Assert.Equal((25, 5, "[3,-4]"), (vec.Length2, vec.Length, vec.ToString()));
        Assert.Equal((3, 3), (new Vec2(1, 2).GetHashCode(), new Vec2(2, 1).GetHashCode()));
        Assert.True(new Vec2(1, 2) != new Vec2(2, 1) && default(Vec2).IsEmpty);
        Assert.False(vec.Equals("[3,-4]"));
        Assert.True(new Vec3(1, 2, 3) == new Vec3(1, 2, 3) && new Vec3(1, 2, 3) != new Vec3(1, 2, 4));
        Assert.Equal(0, new Vec3(1, 2, 3).GetHashCode());
    }

    [Fact]
    public void PlanePlacesCompareAsNumbers()
    {
        var zero = new Vec2f(0, -0f);
        Assert.True(zero.IsEmpty && zero == default);
        Assert.Equal(default(Vec2f).GetHashCode(), zero.GetHashCode());
        var none = new Vec2f(float.NaN, 0);
        Assert.False(none.Equals((object)none));

        var vec = new Vec2f(new Vec2(3, 4));
        vec.Normalize();
        Assert.Equal(new Vec2f(0.6f, 0.8f), vec);
        Assert.Equal("logic error", Assert.Throws<ArgsException>(() => zero.Normalize()).Message);
        Assert.Equal(new Vec2f(2.5f, 0), Vec2f.Lerp(default, new Vec2f(10, 0), 0.25f));
    }
}
