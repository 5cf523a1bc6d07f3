public partial class QXSDKHelper
{
    /// <summary>What a result belongs to, and how it went.</summary>
    public class QXSDKConst
    {
        /// <summary>
        /// The desktop sends RET_FAIL both when it refuses a call and when the player declines a
        /// dialog; only the refusal carries a "message" in its data.
        /// </summary>
        public const int RET_OK = 0;
        public const int RET_FAIL = 1;

        /// <summary>
        /// One result slot serves all operations, so the request code is what tells a listener
        /// which one is being answered. The codes must therefore stay distinct from each other;
        /// that REQ_INIT equals RET_OK does no harm, as they travel in separate arguments.
        /// </summary>
        public const int REQ_INIT = 0;
        public const int REQ_LOGIN = 1;
        public const int REQ_EXIT = 3;
        public const int REQ_LOGOUT = 4;
        public const int REQ_SHARE = 5;
        /// <summary>
        /// Comes with the bare channel name as its data on a desktop, so it must not be parsed as
        /// JSON.
        /// </summary>
        public const int REQ_CID = 6;
        /// <summary>
        /// Reports how showing an ad ended, whereas REQ_AD_READY only reports that one can be
        /// shown; playAd may lead to either.
        /// </summary>
        public const int REQ_AD = 7;
        public const int REQ_QUERY = 21;
        /// <summary>
        /// Answers realNameAuth; checkRealName has its own code, REQ_CHEKREAL.
        /// </summary>
        public const int REQ_REALNAMEAUTH = 22;
        public const int REQ_LINK = 23;
        public const int REQ_LINK_INFO = 24;
        public const int REQ_AD_READY = 25;
        public const int REQ_CHEKREAL = 31;
        public const int REQ_INDULGE = 32;
        public const int REQ_FACEBOOK_FRIENDS = 61;
        public const int REQ_EXEC = 99;

        public const int REQ_QUERY_BIND_PHONE = 101;
        public const int REQ_SEND_SMS = 102;
        /// <summary>
        /// Answers both bindPhone and delegateBindPhone on a desktop.
        /// </summary>
        public const int REQ_BIND_PHONE = 103;
        /// <summary>
        /// Answers both tool and toolExtend on a desktop. The data is a bare country code for the
        /// "country" tool and a JSON object in a refusal.
        /// </summary>
        public const int REQ_TOOL = 104;
        public const int REQ_SCREEN_CHANGED = 105;
        public const int REQ_BIND_SECURITY_PHONE = 106;
        public const int REQ_QUERY_BIND_SECURITY_PHONE = 107;
        public const int REQ_CREATE_USER_INFO_BUTTON = 108;
        public const int REQ_GET_SETTING = 109;
        public const int REQ_GET_USERINFO = 110;
        public const int REQ_AD_LOAD = 111;
        public const int REQ_CREATE_FEEDBACK_BUTTON = 112;
        /// <summary>
        /// The desktop's answer to showFaqs, sent to the listener from init.
        /// </summary>
        public const int REQ_SERVICE = 113;
        public const int REQ_SURVEY = 114;
        public const int REQ_GAME_RECORD = 115;
        public const int REQ_GAME_RECORD_SHARE = 116;
        public const int REQ_CREATE_GAME_CLUB_BUTTON = 117;
        public const int REQ_GAME_CLUB_SHARE = 118;
        public const int REQ_GAME_CLUB_PUSH_SEED = 119;
        public const int REQ_GAME_CLUB_SHOW_ACTIVITY = 120;
        public const int REQ_GAME_CLUB_GET_DATA = 121;
        public const int REQ_CHANNEL_ACTION = 122;
        public const int REQ_SUBSCRIBE_ACTION = 123;
        public const int REQ_AD_CLOSE = 124;
        public const int REQ_HTTP_RESULT = 125;
        public const int REQ_CREATE_FEEDBACK_BUTTON_SUCCESS = 126;
        public const int REQ_CREATE_GAME_CLUB_BUTTON_SUCCESS = 127;
        public const int REQ_PRIVACY_AUTHORIZE = 128;
        public const int REQ_SCENE = 129;
        public const int REQ_CREATE_USER_INFO_BUTTON_SUCCESS = 130;
        public const int REQ_OPEN_GAME_SCHEME = 131;
        public const int REQ_PUSH_ACTIVE_PERMISSION = 132;
        public const int REQ_PUSH_QUERY_PERMISSION = 133;
        public const int REQ_PUSH_REVOKE_PERMISSION = 134;

        public const int REQ_FRIENDS_INFO_CHANGE = 10000;
        public const int REQ_CREATE_LOBBY = 10001;
        public const int REQ_LOBBY_JOINED = 10002;
        public const int REQ_LOBBY_LEAVE = 10003;
        public const int REQ_RECEIVE_FRIEND_INVITE = 10004;
        public const int REQ_MEMBER_JOINED_LOBBY = 10005;
        public const int REQ_MEMBER_LEAVE_LOBBY = 10006;
        public const int REQ_LOBBY_HOST_CHANGE = 10007;
        public const int REQ_DELETE_LOBBY = 10008;
        /// <summary>
        /// The desktop's answer to gameInviteBestowal.
        /// </summary>
        public const int REQ_INVITE = 10009;
        public const int REQ_NETWORK_STATE = 10010;
    }

    /// <summary>
    /// Values for QXSDKShareContent.Platform. They are written into its JSON as digits, so a
    /// changed number changes what the SDK receives. The desktop's share doesn't read them.
    /// </summary>
    public class QXSDKSharePlatform
    {
        public const int Platform_None = 0;
        public const int Platform_QQ = 1;
        public const int Platform_Wechat_session = 2;
        public const int Platform_Wechat_timeline = 3;
        public const int Platform_Sina = 4;
        public const int Platform_QZone = 5;
        public const int Platform_MiniGame = 6;
    }

    /// <summary>
    /// Values for QXSDKShareContent.Type, where shareType_link is the default of a new record.
    /// </summary>
    public class QXSDKShareType
    {
        public const int shareType_link = 0;
        public const int shareType_image = 1;
        public const int shareType_minigame_set = 2;
        public const int shareType_minigame_share = 3;
        public const int shareType_minigame_shareImageMenu = 4;
    }
}
