using System.Reflection;

namespace zorv.validator;

public class PropertyValidator(PropertyInfo propertyInfo, MemberValidateAttribute validate) : IValueValidator
{
    public bool Validate(object ins, List<string>? errors)
    {
        object? value = propertyInfo.GetValue(ins, BindingFlags.DoNotWrapExceptions, null, null, null);
        if (validate.Validate(value))
        {
            return true;
        }

        errors?.Add(validate.Message);
        return false;
    }
}
