// Operations that only other platforms' SDKs know: here they do nothing or give one fixed answer, so that the game's
// logic can call them everywhere.
public partial class QXSDKHelper
{
    public static int IsSocialLimit() => 0;

    public static bool IsUserBlocked(ulong accountId) => false;

    /// <summary>
    /// True even without a connection, so callers still have to handle requests that fail.
    /// </summary>
    public static bool isNetworkAvailable() => true;

    /// <summary>
    /// The result is 0 whatever the id, so it can't show whether a trophy was unlocked.
    /// </summary>
    public static int unlockTrophy(int iTrophyId) => 0;

    /// <summary>
    /// Doesn't depend on the player or the device, and neither does getParentalControlForTry.
    /// </summary>
    public static bool getParentalControl() => true;

    public static bool getParentalControlForTry() => true;

    /// <summary>
    /// Hands the text back unchanged, null included, whatever isOnCharacter says; no words are
    /// filtered here.
    /// </summary>
    public static string? checkShieldingString(string? checkText, bool isOnCharacter) => checkText;

    public static void setHostPlatformParam(string? param) { }

    /// <summary>
    /// The callback is neither called nor put into the result slot, here and in the other empty
    /// methods that take one. A caller must not wait for an answer, and whoever held the slot
    /// before goes on getting results.
    /// </summary>
    public static void createUserInfoButton(string? param, IQXSDKEngineCallback? callback) { }

    public static void getSetting(IQXSDKEngineCallback? callback) { }

    public static void getUserInfo(string? param, IQXSDKEngineCallback? callback) { }

    public static void createFeedbackButton(string? param, IQXSDKEngineCallback? callback) { }

    public static void feedbackButtonAction(string? param) { }

    public static void userInfoButtonAction(string? param) { }

    public static void UpdateBlockedUserList() { }

    /// <summary>
    /// The callback is a plain object and is never invoked, so nothing may depend on its being
    /// called; isNetworkAvailable gives its answer directly.
    /// </summary>
    public static void CheckNetworkAvailable(object? callback) { }

    /// <summary>
    /// Differs from the overload without a callback, which does reach the SDK. Adding a second
    /// argument, even null, turns the call into one that does nothing.
    /// </summary>
    public static void showFAQ(Dictionary<string, string>? faqParams, IQXSDKEngineCallback? callback) { }

    public static void showSurvey(Dictionary<string, string>? faqParams, IQXSDKEngineCallback? callback) { }

    public static void gameRecord(string? param, IQXSDKEngineCallback? callback) { }

    public static void createGameRecordShareButton(string? param, IQXSDKEngineCallback? callback) { }

    public static void gameRecordShareButtonAction(string? param) { }

    public static void gameRecordShare(string? param, IQXSDKEngineCallback? callback) { }

    public static void createGameClubButton(string? param, IQXSDKEngineCallback? callback) { }

    public static void gameClubButtonAction(string? param) { }

    public static void gameClubShare(string? param, IQXSDKEngineCallback? callback) { }

    public static void gameClubPushSeed(string? param, IQXSDKEngineCallback? callback) { }

    public static void gameClubShowActivity(string? param, IQXSDKEngineCallback? callback) { }

    public static void gameClubGetData(string? param, IQXSDKEngineCallback? callback) { }

    public static void videoChannelAction(string? param, IQXSDKEngineCallback? callback) { }

    public static void subscribeAction(string? param, IQXSDKEngineCallback? callback) { }

    public static void scene(string? param, IQXSDKEngineCallback? callback) { }

    /// <summary>
    /// The messages are shown nowhere and not logged, so a caller that needs the player to see them
    /// must display them itself.
    /// </summary>
    public static void showApplicationError(uint number, string? dialogViewMessage, string? fullScreenViewMessage) { }

    public static void inviteFriend() { }

    public static void invitePsFriend(ulong psAccountId) { }

    public static void inviteFriendByMaxCount(int maxCount) { }

    /// <summary>
    /// No lobby comes into being and no result reports that, so code that goes on only after a
    /// lobby result stays where it is.
    /// </summary>
    public static void createLobby(string createLobbyJson = "") { }

    public static void leaveLobby() { }

    public static void joinFrinedLobby(string? userId) { }

    public static void joinFriendLobbyByInvited() { }

    public static void setNintendoEnvironment(string? environment) { }
}
