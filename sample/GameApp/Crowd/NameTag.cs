using System.Numerics;
using Engine;
using Engine.Ui;
using zorv.utils;

namespace GameApp;

/// <summary>A made-up nickname that floats above a walker.</summary>
internal sealed class NameTag : Component
{
    [Stored("bearer")]
    private Transform m_Bearer = null!;

    /// <summary>Above the feet, in units of the world.</summary>
    [Stored("height")]
    private float m_Height;

    [Stored("label")]
    private Text m_Label = null!;

    protected override void OnCreate() => m_Label.Text = ChineseNameGenerator.GenerateRandomName();

    protected override void OnLateFrame() =>
        ((UiTransform)Transform).AnchoredPosition = (m_Bearer.Position.AsVector2() + new Vector2(0, m_Height)) * CrowdPage.CanvasUnits;
}
