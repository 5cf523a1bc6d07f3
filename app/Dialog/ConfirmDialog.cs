using CustomUi;
using Engine;
using Engine.Input;
using Engine.Ui;

/// <summary>A question over everything else, with two answers.</summary>
internal sealed class ConfirmDialog : Component, IKeyTarget
{
    private readonly TaskCompletionSource<bool> m_Answer = new();
    private SceneObject? m_SelectedBefore;

    [Stored]
    private Text m_Title = null!;

    [Stored]
    private Text m_Content = null!;

    [Stored]
    private Text m_ConfirmText = null!;

    [Stored]
    private Text m_CancelText = null!;

    [Stored]
    private CustomButton m_Confirm = null!;

    [Stored]
    private CustomButton m_Cancel = null!;

    /// <summary>Asks and waits; whether the answer was to confirm.</summary>
    public static async Task<bool> Ask(World world, string title, string content, string confirmText, string cancelText)
    {
        SceneObject root = (await world.AddScene("confirm-dialog"))[0];
        root.KeepOnSceneChange();
        ConfirmDialog dialog = root.GetComponent<ConfirmDialog>()!;
        dialog.m_Title.Text = title;
        dialog.m_Content.Text = content;
        dialog.m_ConfirmText.Text = confirmText;
        dialog.m_CancelText.Text = cancelText;
        bool isConfirmed = await dialog.m_Answer.Task;
        root.Destroy();
        return isConfirmed;
    }

    /// <summary>The keys answer as well, and none of them reaches what is below.</summary>
    public bool OnKey(in InputEvent input)
    {
        if (input is { Kind: InputEventKind.KeyDown, IsRepeat: false })
        {
            switch (input.Key)
            {
                case Key.Enter or Key.PadConfirm:
                    m_Answer.TrySetResult(true);
                    break;
                case Key.Escape or Key.PadCancel:
                    m_Answer.TrySetResult(false);
                    break;
            }
        }

        return true;
    }

    protected override void OnCreate()
    {
        m_SelectedBefore = Loop.Ui.Selection.Selected;
        m_Confirm.OnClick.AddListener(() => m_Answer.TrySetResult(true));
        m_Cancel.OnClick.AddListener(() => m_Answer.TrySetResult(false));
    }

    // A click beside the buttons, or a field that opens below, would take the keys away.
    protected override void OnFrame() => Loop.Ui.Selection.Select(Owner);

    protected override void OnDestroy()
    {
        if (m_SelectedBefore is { ActiveInHierarchy: true })
        {
            Loop.Ui.Selection.Select(m_SelectedBefore);
        }

        m_Answer.TrySetResult(false);
    }
}
