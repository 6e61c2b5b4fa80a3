using System.Collections;

/// <summary>Shows the picture of its node for a while, and then what comes after it.</summary>
public sealed class SplashScreen : Component, IUiComponent
{
    private const float FadeSeconds = 1, SecondsSeen = 2.5f, SecondsToGo = 1.5f;

    private Graphic? SplashImage;

    public Node? ObjectToActivate;

    /// <summary>Nothing follows but the choice of a place.</summary>
    public bool LastScreen;

    public void FadeIn() => SplashImage?.FadeTo(1, FadeSeconds);

    public void FadeOut() => SplashImage?.FadeTo(0, FadeSeconds);

    protected override void OnStarted()
    {
        SplashImage = Node.Get<Graphic>();
        if (SplashImage is not null) SplashImage.Colour = SplashImage.Colour.WithAlpha(0);
        StartRoutine(Show());
    }

    private IEnumerator Show()
    {
        FadeIn();
        yield return Wait.Seconds(SecondsSeen);
        FadeOut();
        yield return Wait.Seconds(SecondsToGo);
        if (ObjectToActivate is not null) ObjectToActivate.Active = true;
        if (LastScreen) Scenes.Load(FacadeScenes.Choice);
    }
}
