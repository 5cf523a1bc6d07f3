using System.Reflection;

namespace zorv.validator;

public class FieldValidator(FieldInfo fieldInfo, MemberValidateAttribute validate) : IValueValidator
{
    public bool Validate(object ins, List<string>? errors)
    {
        if (validate.Validate(fieldInfo.GetValue(ins)))
        {
            return true;
        }

        errors?.Add(validate.Message);
        return false;
    }
}
