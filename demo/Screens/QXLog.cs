/*
 * Draws an immediate-mode page whose buttons send two fixed tracking events or load another scene.
 * Draw hangs on Loop.Gui.Pass only while the component is enabled, and gets its places from Row.
 * Both events take their common keys from WithPlayer before they go to track as dictionaries.
 */
using Engine;
using Engine.Ui;
using static QXSDKHelper;

namespace Demo;

/// <summary>Sends tracking events with fixed sample values.</summary>
public sealed class QXLog : Component
{
    private const string TestScene = "QXUnionSDKEngineDemo";

    protected override void OnEnable() => Loop.Gui.Pass += Draw;

    protected override void OnDisable() => Loop.Gui.Pass -= Draw;

    private void Draw()
    {
        ImmediateGui gui = Loop.Gui;
        gui.Skin.Label.FontSize = 50;
        gui.Skin.Button.FontSize = 40;
        gui.Label(Row(0), "QXTrackDemo");
        if (gui.Button(Row(1), "Back"))
        {
            StartRoutine(leaving => World.LoadScene(TestScene, leaving));
        }

        if (gui.Button(Row(5), "ups log"))
        {
            track("ups_delay", WithPlayer(QXParam.Builder().put("fps", "30"))
                .put("server_ip", "192.168.1.10").put("server_port", "6678")
                .put("avg_ping", "200").put("min_ping", "150").put("max_ping", "300")
                .put("server_respond_avg", "250").put("server_respond_max", "300").put("server_respond_min", "200")
                .put("netspeed_state", "1").put("netspeed_ip", "192.0.2.1").put("netspeed_type", "1").put("track_platform", "vostrel")
                .toDictionary());
        }

        if (gui.Button(Row(6), "fps log"))
        {
            track("ups_fps", WithPlayer(QXParam.Builder())
                .put("under30_cnt", "10").put("under30_fps_avg", "10").put("under30_fps_max", "10").put("under30_fps_min", "10")
                .toDictionary());
        }
    }

    private static Rect Row(int number)
    {
        // A ninth of the screen height, in whole units. At a height of 1080, h is 120, so row 5
        // starts at 610 and is 110 high; row 8 is the last that fits, ending at 1080.
        int h = (int)AppFacts.ScreenSize.Y / 9;
        return new Rect(50, (number * h) + 10, AppFacts.ScreenSize.X - 100, h - 10);
    }

    /// <summary>
    /// Returns the builder rather than a dictionary, so that a caller can put its own keys before
    /// or after these.
    /// </summary>
    private static QXParam WithPlayer(QXParam values) =>
        values.put("zid", "102").put("server_id", "1").put("role_id", "6").put("user_id", "0").put("scene", "123").put("scene_id", "321");
}
