/*
 * Gives the engine's input field its own type, adding no behaviour.
 */
using Engine.Ui;

namespace CustomUi;

public class CustomInputField : InputField;
