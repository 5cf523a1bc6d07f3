using CustomUi;
using Engine;

namespace GameApp;

/// <summary>Leads from a page back to the menu.</summary>
public sealed class BackButton : Component
{
    private readonly TaskCompletionSource m_Clicked = new();

    [Stored]
    private CustomButton m_Button = null!;

    public Task Clicked => m_Clicked.Task;

    protected override void OnCreate() => m_Button.OnClick.AddListener(() => m_Clicked.TrySetResult());
}
