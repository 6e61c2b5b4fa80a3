namespace Lumavo.General;

/// <summary>The splash's picture hangs on while the main scene comes up, and lifts when there is something to see behind it.</summary>
public sealed class OpeningCurtain(CanvasGroup group) : Component, IUiComponent
{
    private const float LiftSeconds = 0.35f, Patience = 3;

    private double opened = double.PositiveInfinity;
    private bool isLifting;

    private static bool IsSomethingToSee =>
        Global.Instance.onboardingController.isVisible || Global.Instance.mapRenderer.IsPainted;

    protected override void OnStarted() => Scenes.Keep(Node);

    protected override void OnUpdate()
    {
        if (isLifting || !Global.isInstantiated) return;
        opened = Math.Min(opened, Clock.RealTime);
        if (!IsSomethingToSee && Clock.RealTime - opened < Patience) return;
        isLifting = true;
        group.FadeTo(0, LiftSeconds).WhenDone(Node.Destroy);
    }
}
