/*
 * Checks the rule attributes one by one and the validator that Validation builds from them for a
 * whole class. The validator runs the object's own Validate, then the rules on its fields, then
 * those on its properties, and does not stop at the first failure. Each failed rule adds its
 * message to the list, which lets the test read the order from the messages.
 */
using System.Text.RegularExpressions;
using zorv.validator;

namespace Framework.Tests.Services;

public class ValidatorTests
{
    [Fact]
    public void AllRulesRunTheObjectsOwnFirstThenFieldsThenProperties()
    {
        IValueValidator validator = Validation.MakeValidator(typeof(Order));
        // The error list is optional; without one only the verdict is given.
        Assert.True(validator.Validate(new Order(), null));
        var errors = new List<string>();
        // Breaks everything at once: 101 is over 100, "ba" does not contain "ab", and the name has
        // eleven characters where ten are allowed. The inherited field reports after the class's
        // own fields.
        Assert.False(validator.Validate(
            new Order { count = 101, Name = "eleven char", secret = true, code = "ba" }, errors));
        Assert.Equal(["own", "<=100", "secret", "pattern", "size"], errors);
        Assert.Equal("param validate failed:a,b", new ValidateException(["a", "b"]).Message);
        // A type without rules gets a validator that has nothing to check.
        Assert.IsType<PassValidator>(Validation.MakeValidator(typeof(object)));
    }

    /// <summary>
    /// A row is a rule, a value and the expected verdict. A size limit of -1 leaves that side open,
    /// and a number is measured by its value, so 1L &lt;&lt; 40 passes a minimum of 2.
    /// </summary>
    public static TheoryData<MemberValidateAttribute, object?, bool> Rules => new()
    {
        { new AssertFalse(), false, true },
        { new AssertFalse(), null, false },
        { new AssertTrueAttribute(), 1, false },
        { new MaxAttribute(3), "3", true },
        { new MaxAttribute(3), 3.5, false },
        { new MinAttribute(3), 2.5, false },
        { new MinAttribute(3), null, false },
        { new SizeAttribute(-1, 5), new List<int>(), true },
        { new SizeAttribute(2, -1), new HashSet<int> { 1 }, false },
        { new SizeAttribute(2, -1), 1L << 40, true },
        { new SizeAttribute(2, 3), "four", false },
        { new NotBlankAttribute(), " ", true },
        { new NotBlankAttribute(), "", false },
        { new NotBlankAttribute(), 1, false },
        { new NotEmptyAttribute(), new HashSet<int> { 1 }, true },
        { new NotEmptyAttribute(), Array.Empty<int>(), false },
        { new NotEmptyAttribute(), "text", false },
        { new PatternAttribute("ab", RegexOptions.IgnoreCase), "xABx", true },
        { new PatternAttribute("ab", ""), "AB", false },
        { new EnumAttribute(), DayOfWeek.Friday, true },
        { new EnumAttribute(), (DayOfWeek)9, false },
        { new UniqueAttribute(), new object?[] { 1, null, 1 }, false },
        { new UniqueAttribute(), new[] { 1, 2, 3 }, true },
        { new UniqueAttribute(), 5, true },
    };

    /// <summary>
    /// The rows hold attributes and collections, so they are read when the test runs and not at
    /// discovery.
    /// </summary>
    [Theory]
    [MemberData(nameof(Rules), DisableDiscoveryEnumeration = true)]
    public void ARuleJudgesAValue(MemberValidateAttribute rule, object? value, bool passes) =>
        Assert.Equal(passes, rule.Validate(value));

    private class OrderBase
    {
        [Pattern("ab", "pattern")]
        public string code = "aaab";
    }

    private class Order : OrderBase, IValidator
    {
        [Max(100, "<=100")]
        public int count = 10;

        [AssertFalse("secret")]
        internal bool secret;

        [Size(1, 10, "size")]
        public string Name { get; set; } = "hello";

        /// <summary>
        /// One flag gives two messages, "own" from here and "secret" from the rule on the field.
        /// </summary>
        public bool Validate(List<string>? errors)
        {
            if (secret)
            {
                errors?.Add("own");
            }

            return !secret;
        }
    }
}
