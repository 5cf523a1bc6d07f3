using Engine;

namespace Demo;

/// <summary>The friend list of a test screen, which calls it by the methods' names.</summary>
public sealed class FriendScrollView : Component
{
    public void handleReresh(string? friendDataJson) =>
        EngineConsole.Info(string.IsNullOrEmpty(friendDataJson) ? "haoyou cachedata is null" : "重刷好友列表");

    public void updateFriendState(string? data) { }

    public void JoinFriend(string userID)
    {
        EngineConsole.Info($"JoinFriend clicked {userID}");
        QXSDKHelper.joinFrinedLobby(userID);
    }
}
