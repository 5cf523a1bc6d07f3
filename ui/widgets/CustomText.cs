using Engine.Ui;

namespace CustomUi;

public class CustomText : Text
{
    // Labels take their font from the scene, or else the app's own: there is nothing left to assign here.
    internal void AssignCustomFont()
    {
    }

    internal void AssignCustomFontIfNecessary()
    {
    }

    internal Font? LoadCustomDefaultFont() => null;
}
