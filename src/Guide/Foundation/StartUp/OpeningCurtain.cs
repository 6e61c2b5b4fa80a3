namespace Lumavo.General;

/// <summary>The splash's picture hangs on while the main scene comes up, and lifts when there is something to see behind it.</summary>
public sealed class OpeningCurtain(CanvasGroup group) : Component, IUiComponent
{
    private const float LiftSeconds = 0.35f, Patience = 3, PatienceWithPages = 10;

    private double opened = double.PositiveInfinity;
    private bool isLifting;

    /// <summary>Another app may have begun something else in the main scene's place.</summary>
    private static bool IsSomethingToSee =>
        !Global.isInstantiated || Global.Instance.onboardingController.isVisible
        || Global.Instance.mapRenderer.IsPainted && !IsPageAwaited;

    /// <summary>A client's page, which a browser has to start for.</summary>
    private static bool IsPageAwaited => Global.isInstantiated && Global.Instance.webUIMananger is { IsPageAwaited: true };

    protected override void OnStarted() => Scenes.Keep(Node);

    protected override void OnUpdate()
    {
        if (isLifting || Scenes.IsLoaded(SceneLoadingHelpers.sceneNameSplashscreen)) return;
        opened = Math.Min(opened, Clock.RealTime);
        if (!IsSomethingToSee && Clock.RealTime - opened < (IsPageAwaited ? PatienceWithPages : Patience)) return;
        isLifting = true;
        group.FadeTo(0, LiftSeconds).WhenDone(Node.Destroy);
    }
}
