using Engine.Ui;

namespace Demo;

/// <summary>The test screen for the SDK's standard edition.</summary>
public sealed class UIMain : SdkScreen<UIMain, Text>, ISdkEdition;
