/*
 * Gives the engine's raw image its own type, adding no behaviour.
 */
using Engine.Ui;

namespace CustomUi;

public class CustomRawImage : RawImage;
