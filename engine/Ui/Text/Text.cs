namespace Engine.Ui;

/// <summary>A label that shows its text as it is.</summary>
public class Text : TextGraphic;
