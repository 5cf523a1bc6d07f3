using CustomUi;
using Engine;
using Engine.Ui;

/// <summary>A question over everything else, with two answers.</summary>
public sealed class ConfirmDialog : Component
{
    private readonly TaskCompletionSource<bool> m_Answer = new();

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
        string file = Resources.FindFile("scenes/confirm-dialog.json") ?? throw new FileNotFoundException("The app has no scene for dialogs.");
        SceneObject root = SceneFile.Read(file).Build(world)[0];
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

    protected override void OnCreate()
    {
        m_Confirm.OnClick.AddListener(() => m_Answer.TrySetResult(true));
        m_Cancel.OnClick.AddListener(() => m_Answer.TrySetResult(false));
    }

    protected override void OnStart() => Loop.Ui.Selection.Select(m_Cancel.Owner);

    protected override void OnDestroy() => m_Answer.TrySetResult(false);
}
