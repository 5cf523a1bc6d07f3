namespace GameApp;

/// <summary>One walker's place in the parade before it sets off.</summary>
/// <param name="Along">As a share of its row's length.</param>
/// <param name="Ground">The height of its feet.</param>
/// <param name="Scale">Of its skeleton.</param>
/// <param name="GoesLeft">Until the parade turns round.</param>
/// <param name="Phase">Seconds by which its animations are ahead.</param>
internal readonly record struct Post(float Along, float Ground, float Scale, bool GoesLeft, float Phase);
