/*
 * Gives the engine's slider its own type, adding no behaviour.
 */
using Engine.Ui;

namespace CustomUi;

public class CustomSlider : Slider;
