/*
 * Gives the engine's scroll rect its own type, adding no behaviour.
 */
using Engine.Ui;

namespace CustomUi;

public class CustomScrollRect : ScrollRect;
