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

    private void CoverUntilTourIsThere()
    {
        if (!loadingScreen.Exists() || databaseManager is not { } database) return;
        loadingScreen.Show(true, () =>
        {
            database.OnDatabaseChanged += UncoverLater;
            StartRoutine(UncoverWithoutNews(database));
        });
    }

    /// <summary>The tour of the device is enough when no newer one comes.</summary>
    private IEnumerator UncoverWithoutNews(DatabaseManager database)
    {
        double limit = Clock.Time + Patience;
        yield return Wait.Until(() => database.isLoaded && (hasAskedBackend || Clock.Time > limit));
        if (loadingScreen is { isVisible: true }) UncoverLater();
    }

    private void UncoverLater() => Timers.After(UncoverDelay, () =>
    {
        if (!poiPanel.Exists())
        {
            loadingScreen.OrNull()?.Hide();
            return;
        }
        poiPanel.dontAllowShowing = true;
        poiPanel.Hide(fully: true, () =>
        {
            poiPanel.dontAllowShowing = false;
            loadingScreen.OrNull()?.Hide();
        });
    });
}
