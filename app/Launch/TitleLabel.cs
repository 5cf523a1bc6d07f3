using Engine;
using Engine.Ui;

/// <summary>Writes the packaged game's name into the label beside it.</summary>
[Requires(typeof(Text))]
internal sealed class TitleLabel : Component
{
    protected override void OnCreate() => GetComponent<Text>()!.Text = AppFacts.Title;
}
