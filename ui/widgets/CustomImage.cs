using Engine;
using Engine.Graphics;
using Engine.Ui;

namespace CustomUi;

/// <summary>An image that shows one of several named pictures, and can turn grey.</summary>
public class CustomImage : Image
{
    private static Material? s_GrayMaterial;

    [Stored]
    private StringSpriteDictionary? m_MultiStatus;

    private bool m_IsDestroyed;

    /// <summary>Shared by all images; none as long as its shader can't be loaded.</summary>
    public static Material? UISpriteGrayMaterial
    {
        get
        {
            if (!s_GrayMaterial.IsAlive())
            {
                if (Resources.Load<Shader>("UISpriteGray") is { } shader)
                {
                    s_GrayMaterial = new Material(shader);
                }
                else
                {
                    EngineConsole.Error("Load UISpriteGray fail.");
                }
            }

            return s_GrayMaterial;
        }
    }

    public static Material UIDefaultMaterial => DefaultMaterial;

    // An image that was never active is destroyed without its destruction step.
    private bool IsGone => m_IsDestroyed || IsDestroyed;

    public void ChangeStatus(string? name)
    {
        if (IsGone)
        {
            return;
        }

        if (string.IsNullOrEmpty(name))
        {
            EngineConsole.Error("CustomImage ChangeStatus fail. name is null");
        }
        else if (m_MultiStatus != null && m_MultiStatus.TryGetValue(name, out Sprite? sprite))
        {
            Sprite = sprite;
        }
        else
        {
            EngineConsole.Error("CustomImage ChangeStatus fail. Not found status: " + name);
        }
    }

    public bool ContainsStatus(string? name)
    {
        if (IsGone)
        {
            return false;
        }

        if (string.IsNullOrEmpty(name))
        {
            EngineConsole.Error("CustomImage ContainsStatus fail. name is null");
            return false;
        }

        return m_MultiStatus != null && m_MultiStatus.ContainsKey(name);
    }

    /// <summary>Replaces the image's material, whatever it was.</summary>
    public void SetGrayState(bool bActive) => Material = bActive ? UISpriteGrayMaterial : UIDefaultMaterial;

    protected override void OnDestroy()
    {
        m_IsDestroyed = true;
        base.OnDestroy();
    }

    public class StringSpriteDictionary : Dictionary<string, Sprite?>;
}
