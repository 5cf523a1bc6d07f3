using System.Reflection;
using zorv.utils;

namespace zorv.validator;

public static class Validation
{
    /// <summary>
    /// Makes the validator of a type from the rules on its members. It costs a scan of the type each time:
    /// callers keep what they get.
    /// </summary>
    public static IValueValidator MakeValidator(Type tp)
    {
        var compound = new CompoundValidator();
        if (typeof(IValidator).IsAssignableFrom(tp))
        {
            compound.Validators.Add(new InsValidator());
        }

        compound.Validators.AddRange(
            from field in Scanner.GetAllFields(tp)
            from rule in field.GetCustomAttributes<MemberValidateAttribute>(inherit: false)
            select new FieldValidator(field, rule));
        compound.Validators.AddRange(
            from property in Scanner.GetAllProperties(tp)
            from rule in property.GetCustomAttributes<MemberValidateAttribute>(inherit: false)
            select new PropertyValidator(property, rule));
        return compound.Validators.Count == 0 ? new PassValidator() : compound;
    }
}
