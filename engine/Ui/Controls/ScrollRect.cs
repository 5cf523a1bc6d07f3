namespace Engine.Ui;
public class ScrollRect : Component { internal void FollowLayout() { } }
