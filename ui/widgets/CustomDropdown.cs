/*
 * Gives the engine's dropdown its own type, which CreateDropdown attaches to roots.
 */
using Engine.Ui;

namespace CustomUi;

public class CustomDropdown : Dropdown;
