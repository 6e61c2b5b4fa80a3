using System.Collections;

namespace Lumavo.General;

/// <summary>Without a map there is nothing to see until the tour is there, so the loading screen covers the wait.</summary>
public sealed partial class Global
{
    private const double UncoverDelay = 1;

    /// <summary>Waits so long for a backend that doesn't answer when the device has a tour already.</summary>
    private const double Patience = 5;

    /// <summary>The start-up sign-in and its download have ended, one way or the other.</summary>
    internal bool hasAskedBackend;

    /// <summary>False while a saved login may still be on its way in.</summary>
    internal bool KnowsVisitor => hasAskedBackend || UserManager.SavedName == "";

    private void CoverUntilTourIsThere() => StartRoutine(CoverAfterIntroduction());

    /// <summary>Whoever reads the introduction has something to see, and may find the tour there at its end.</summary>
    private IEnumerator CoverAfterIntroduction()
    {
        yield return Wait.While(() => onboardingController.isVisible);
        if (databaseManager.isLoaded && hasAskedBackend) yield break;
        loadingScreen.Show(true, () =>
        {
            databaseManager.OnDatabaseChanged += UncoverLater;
            StartRoutine(UncoverWithoutNews());
        });
    }

    /// <summary>The tour of the device is enough when no newer one comes.</summary>
    private IEnumerator UncoverWithoutNews()
    {
        double limit = Clock.Time + Patience;
        yield return Wait.Until(() => databaseManager.isLoaded && (hasAskedBackend || Clock.Time > limit));
        if (loadingScreen.isVisible) UncoverLater();
    }

    private void UncoverLater() => Timers.After(UncoverDelay, () =>
    {
        poiPanel.dontAllowShowing = true;
        poiPanel.Hide(fully: true, () =>
        {
            poiPanel.dontAllowShowing = false;
            loadingScreen.Hide();
        });
    });
}
