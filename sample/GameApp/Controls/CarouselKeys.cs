using CustomUi;
using Engine;
using Engine.Input;
using Engine.Ui;

namespace GameApp;

/// <summary>Stands where the middle card is, and turns the carousel while it has the keyboard.</summary>
public sealed class CarouselKeys : Selectable, IKeyTarget
{
    [Stored]
    private CenteredSnapScrollList m_Carousel = null!;

    public bool OnKey(in InputEvent input)
    {
        switch (input)
        {
            case { Kind: InputEventKind.KeyDown, Key: Key.Left }:
                m_Carousel.SelectPrev();
                return true;
            case { Kind: InputEventKind.KeyDown, Key: Key.Right }:
                m_Carousel.SelectNext();
                return true;
            default:
                return false;
        }
    }
}
