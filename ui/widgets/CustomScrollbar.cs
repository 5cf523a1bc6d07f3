/*
 * Gives the engine's scrollbar its own type, adding no behaviour.
 */
using Engine.Ui;

namespace CustomUi;

public class CustomScrollbar : Scrollbar;
