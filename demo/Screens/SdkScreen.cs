/*
 * Connects a scene's panels and labels to the static SDK callback of its screen class. OnStart
 * starts the SDK, subscribes the handlers and looks up the room labels; from then on answers
 * arrive through updateUI, syncFriendToGameUI and updateRoomUI until OnDestroy unsubscribes them.
 * The showOrHide methods switch panels, and ShowRoom alone changes the room labels. What the SDK
 * has answered stays in static fields, so a later screen of the same class finds it again.
 */
using Engine;
using Engine.Ui;
using static QXSDKHelper;
using static QXSDKHelper.QXSDKConst;

namespace Demo;

/// <summary>A test screen of the publisher's SDK: a button for each operation, and what the SDK answers.</summary>
/// <typeparam name="TSelf">The screen's own class, which gives each of them static state and nested types of its own.</typeparam>
/// <typeparam name="TText">The kind of its labels.</typeparam>
public abstract partial class SdkScreen<TSelf, TText> : Component
    where TSelf : SdkScreen<TSelf, TText>, ISdkEdition
    where TText : TextGraphic
{
    /// <summary>
    /// These tell updateUI which label a text is for; a type other than the two is logged and
    /// otherwise ignored.
    /// </summary>
    private const int ResultTip = 1;
    private const int AccountTip = 2;
    private const string ShowsFriends = "ShowFriendsList";

    /// <summary>
    /// The fields set to null! are used without a check and must be assigned before the screen
    /// runs. The friend list and the room panel may be missing, and their uses allow for it.
    /// </summary>
    [Stored]
    public SceneObject normalSDKPanel = null!;

    [Stored]
    public SceneObject gameInvitePanel = null!;

    [Stored]
    public TText callbackText = null!;

    [Stored]
    public TText userIdText = null!;

    [Stored]
    public EventSystem bothInputEventSystem = null!;

    [Stored]
    public SceneObject? StartingSelectedButton;

    [Stored]
    public SceneObject? InviteDefaultSelectedButton;

    [Stored]
    public SceneObject? friendListView;

    [Stored]
    public SceneObject? roomPanel;

    [Stored]
    public Button switchFriendListAndRoom = null!;

    /// <summary>
    /// Has to agree with the panels as the scene first shows them, since the first toggle turns it
    /// to false and hides the normal panel.
    /// </summary>
    private bool showNormalPanel = true;
    /// <summary>
    /// The room labels are null until OnStart, and stay so if the panel or the named child is
    /// missing, hence the ?. at each use.
    /// </summary>
    private TText? roomLabel;
    private TText? roomMeText;
    private TText? roomMeHostText;
    private TText? roomTwoText;
    private TText? roomTwoHostText;
    private TText? roomThreeText;
    private TText? roomThreeHostText;

#pragma warning disable CS0067 // It takes handlers, but nothing raises it.
    public event Action<int, string>? updateUITextEvent;
#pragma warning restore CS0067

    public void updateUI(int type, string tip)
    {
        EngineConsole.Info($"type is :{type},tip:{tip}");
        if (type == AccountTip)
        {
            userIdText.Text = tip;
        }
        else if (type == ResultTip)
        {
            callbackText.Text = tip;
        }
    }

    public void syncFriendToGameUI(string? data)
    {
        EngineConsole.Info("handle syncFriendToGameUI");
        if (friendListView.IsAlive())
        {
            // The receiver is found by method name; nameof makes a renaming in FriendScrollView
            // show up when compiling.
            friendListView.SendMessage(nameof(FriendScrollView.updateFriendState), data);
        }
        else
        {
            EngineConsole.Info("handle syncFriendToGameUI,but friendListView is null");
        }
    }

    public void updateRoomUI(int req, int result, string? data)
    {
        switch (req, result)
        {
            case (REQ_CREATE_LOBBY, RET_OK):
                ShowRoom($"Room {currentLobbySessionId}", isHost: true);
                break;
            case (REQ_RECEIVE_FRIEND_INVITE, RET_OK):
                currentLobbySessionId = data;
                break;
            // A successful creation was taken by the first case, so only a failed one gets here,
            // whereas leaving clears the room whatever the result. The next four codes clear it
            // only on failure; with RET_OK they match no case and change nothing.
            case (REQ_LOBBY_LEAVE or REQ_CREATE_LOBBY, _):
            case (REQ_LOBBY_JOINED or REQ_MEMBER_JOINED_LOBBY or REQ_MEMBER_LEAVE_LOBBY or REQ_LOBBY_HOST_CHANGE, not RET_OK):
                clearRoom();
                break;
        }
    }

    public void clearRoom() => ShowRoom("No Room", isHost: false);

    public void showOrHideFriendList()
    {
        TText label = switchFriendListAndRoom.Owner.GetComponentInChildren<TText>(includeInactive: true)!;
        // The button's text is the only record of the state, and names what the next click will
        // show. From "ShowFriendsList", a click hides the room, shows the friends and sets
        // "ShowRoom"; the next click does the reverse. Changing the text in the scene therefore
        // changes what the first click does.
        bool showsFriends = label.Text == ShowsFriends;
        roomPanel?.SetActive(!showsFriends);
        friendListView?.SetActive(showsFriends);
        label.Text = showsFriends ? "ShowRoom" : ShowsFriends;
        if (showsFriends)
        {
            // The stored text is null until a friend list has arrived; handleReresh accepts that.
            friendListView?.SendMessage(nameof(FriendScrollView.handleReresh), friendDataJson);
        }
    }

    public void showOrHideNormalSDKPanel()
    {
        showNormalPanel = !showNormalPanel;
        normalSDKPanel.SetActive(showNormalPanel);
        gameInvitePanel.SetActive(!showNormalPanel);
        // The selection moves along with the panels, so the keyboard does not stay on a button
        // that was just hidden.
        bothInputEventSystem.Select(showNormalPanel ? StartingSelectedButton : InviteDefaultSelectedButton);
    }

    /// <summary>Only during a pass of the immediate-mode GUI.</summary>
    public void ShowToast(string msg)
    {
        Loop.Gui.Skin.Box.FontSize = 20;
        // At a screen height of 1080 the box runs from 930 to 1030.
        Loop.Gui.Box(new Rect(0, AppFacts.ScreenSize.Y - 150, AppFacts.ScreenSize.X, 100), msg);
    }

    /// <summary>What the screen asks of the SDK before anything else.</summary>
    protected virtual void StartSdk() => init(mUnionSdkCallback);

    protected override void OnCreate() => bothInputEventSystem.FirstSelected = StartingSelectedButton;

    protected override void OnEnable() => bothInputEventSystem.Select(StartingSelectedButton);

    protected override void OnStart()
    {
        StartSdk();
        // Subscribed here and not in OnEnable, so a screen that is disabled for a while still
        // takes answers.
        mUnionSdkCallback.updateUIText += updateUI;
        mUnionSdkCallback.updateFriendUI += syncFriendToGameUI;
        mUnionSdkCallback.updateRoomUIAction += updateRoomUI;
        updateUITextEvent += updateUI;

        roomLabel = RoomText("RoomLabel");
        roomMeText = RoomText("Me");
        roomMeHostText = RoomText("MeHost");
        roomTwoText = RoomText("Other");
        roomTwoHostText = RoomText("OtherHost");
        roomThreeText = RoomText("Three");
        roomThreeHostText = RoomText("ThreeHost");
    }

    // The callback outlives every screen.
    protected override void OnDestroy()
    {
        // Must match the subscriptions in OnStart. A handler left behind would keep this screen in
        // memory and be called for later answers. Removing one that was never added does no harm,
        // and updateUITextEvent needs no removal because it belongs to the screen itself.
        mUnionSdkCallback.updateUIText -= updateUI;
        mUnionSdkCallback.updateFriendUI -= syncFriendToGameUI;
        mUnionSdkCallback.updateRoomUIAction -= updateRoomUI;
    }

    private TText? RoomText(string name) => roomPanel?.Transform.Find(name)?.GetComponent<TText>();

    private void ShowRoom(string label, bool isHost)
    {
        roomLabel?.Text = label;
        roomMeText?.Owner.SetActive(isHost);
        roomMeHostText?.Owner.SetActive(isHost);
        // The other players' labels are hidden in both cases; isHost decides only about the
        // player's own two.
        foreach (TText? other in (TText?[])[roomTwoText, roomTwoHostText, roomThreeText, roomThreeHostText])
        {
            other?.Owner.SetActive(false);
        }
    }
}
