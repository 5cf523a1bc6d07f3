/*
 * Starts the game at its first scene, or at the one named after --scene.
 */
using Player;

return GamePlayer.Run(() =>
{
    GamePlayer.FindGame();
    GamePlayer.Play(args switch
    {
        [] => GamePlayer.FirstScene,
        ["--scene", var name] => name,
        _ => throw new FormatException("It takes no argument but --scene NAME."),
    });
});
