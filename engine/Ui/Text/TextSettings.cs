namespace Engine.Ui;

/// <summary>What applies to a whole label and decides where its glyphs stand.</summary>
internal readonly record struct TextSettings(Font Font, float Size, FontStyle Style, float LineSpacing, bool HasMarkup, float WrapWidth);
