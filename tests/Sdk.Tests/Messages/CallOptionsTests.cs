/*
 * Checks how CallOptions.build folds a list of options into one object and how BuildHeader turns
 * that object into the headers of a frame. Options are applied from left to right, and both steps
 * can give null when there is nothing to carry.
 */
using Newtonsoft.Json;
using Tavu;

namespace Sdk.Tests.Messages;

public class CallOptionsTests
{
    [Fact]
    public void OptionsApplyInOrderAndHeadersMerge()
    {
        Assert.Null(CallOptions.build());
        Assert.Null(CallOptions.build(null));

        // The later timeout wins, but headers are merged. A null value is skipped and doesn't
        // remove the "1" that "a" already has.
        CallOptions options = CallOptions.build(
            CallOptions.WithTimeout(500),
            CallOptions.WithHeaders(new Dictionary<string, string> { ["a"] = "1" }),
            CallOptions.WithTimeout(200),
            CallOptions.WithHeaders(new Dictionary<string, string> { ["a"] = null!, ["b"] = "2" }))!;

        Assert.Equal(200, options.TimeoutMS);
        Assert.Equal("""{"a":"1","b":"2"}""", JsonConvert.SerializeObject(options.Headers));
    }

    /// <summary>
    /// Without any header option the result is null, while a negative id or an empty dictionary
    /// still gives an empty object. The order of the output is fixed and doesn't follow the
    /// options: WithSUID comes first here, yet its header comes last. A null argument leaves its
    /// header out, as with the second one of WithAceParams, and WithVostrelParams adds a scene of
    /// "1" that the caller didn't pass.
    /// </summary>
    public static TheoryData<string, CallOption[]> Headers => new()
    {
        { "null", [CallOptions.WithTimeout(1)] },
        { "{}", [CallOptions.WithSAID(-5)] },
        { "{}", [CallOptions.WithHeaders(new Dictionary<string, string>())] },
        {
            """{"Velk-Trace":["x y"],"Velk-Claims-Said":["7"],"Velk-Claims-Suid":["9"]}""",
            [
                CallOptions.WithSUID(9),
                CallOptions.WithSAID(7),
                CallOptions.WithHeaders(new Dictionary<string, string> { ["Trace"] = "x y" }),
            ]
        },
        {
            """{"Velk-Ace-AccType":["1"],"Velk-Ace-RoleName":["n"],"Velk-Ace-RoleLevel":["2"],"Velk-Ace-SceneId":"""
                + """["3"],"Velk-Ace-PlatId":["4"],"Velk-Ace-WorldId":["5"]}""",
            [CallOptions.WithAceParams(1, null, "n", 2, 3, 4, 5)]
        },
        {
            """{"Velk-Qx-AccountId":["1"],"Velk-Qx-ChannelId":["c"],"Velk-Qx-MainChannel":["m"],"Velk-Qx-SecondChannel":"""
                + """["s"],"Velk-Qx-Scene":["1"]}""",
            [CallOptions.WithVostrelParams(1, "c", "m", "s")]
        },
    };

    [Theory]
    [MemberData(nameof(Headers))]
    public void FramesCarryTheseHeaders(string json, CallOption[] options) =>
        Assert.Equal(json, JsonConvert.SerializeObject(CallOptions.build(options)!.BuildHeader()));

    [Fact]
    public void AHeaderCannotPoseAsAClaim()
    {
        // With the prefix this becomes Velk-Claims-Said, the very name WithSAID uses. The clash
        // must raise an error and not let either value replace the other.
        CallOption forged = CallOptions.WithHeaders(new Dictionary<string, string> { ["Claims-Said"] = "1" });
        Assert.Throws<ArgumentException>(() => CallOptions.build(forged, CallOptions.WithSAID(7))!.BuildHeader());
    }
}
