/*
 * Builds three labels from a scene text and checks what they show before and after the module that
 * holds the texts is loaded. The first frame runs without the module, then the module comes in,
 * and each label is switched off and on so that it looks its key up again.
 */
using App.Tests.Launch;
using Engine;
using Engine.Assets;
using Engine.Ui;

namespace App.Tests.Text;

public sealed class LanguageTextTests
{
    [Fact]
    public void LabelsGetTheirTextsOnceTheGameIsThere()
    {
        using var loop = new GameLoop();
        IReadOnlyList<SceneObject> labels = SceneFile.Parse("""
            { "objects": [
              { "name": "known",
                "components": [ { "type": "RichText", "text": "scene" }, { "type": "LanguageText", "m_LanguageKey": "#开始" } ] },
              { "name": "empty",
                "components": [ { "type": "Engine.Ui.Text", "text": "scene" }, { "type": "LanguageText", "m_LanguageKey": "#" } ] },
              { "name": "no key", "components": [ { "type": "Engine.Ui.Text", "text": "scene" }, { "type": "LanguageText" } ] }
            ] }
            """, "test").Build(loop.World);
        string Texts() => string.Join(" ", labels.Select(l => l.GetComponent<TextGraphic>()!.Text));
        loop.RunFrame(0.1f);
        Assert.Equal("scene scene scene", Texts());

        CodeModules.Load(TestModules.MakeTexts(), null);
        foreach (SceneObject label in labels)
        {
            label.SetActive(false);
            label.SetActive(true);
        }

        // Just "#开始" has a text behind it; the bare "#" and the missing key leave the scene's own
        // text standing.
        Assert.Equal("开始 scene scene", Texts());
    }
}
