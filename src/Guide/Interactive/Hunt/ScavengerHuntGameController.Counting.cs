/*
 * Runs a game from its first second to the last find. StartCounting sets two flags and starts four
 * routines: _gameStarted keeps the clock and the help going, _puzzleDetectingStarted the two that
 * watch distances. CheckNearbyObjects stores the nearest piece in _nearbyPuzzleObject, from which
 * the distance check and the steps on the floor take their direction. Finds arrive at
 * OnPuzzleCollected, which counts them and ends the game with the last normal piece. StopCounting
 * has to come before a new StartCounting, as ResetGame does it.
 */
using System.Collections;
using System.Numerics;

namespace Lumavo.AR.ObjectPrefabHelpers.ScavengerHunt;

// What happens while a game is on: finds, its clock, and help for who finds nothing.
public sealed partial class ScavengerHuntGameController
{
    /// <summary>
    /// Metres, but for SecondsOfSteps: pieces are looked for within FarthestPiece, and within
    /// NearEnough of one the visitor counts as standing beside it.
    /// </summary>
    private const float FarthestPiece = 20, NearEnough = 2, StepsAboveFloor = 0.05f, SecondsOfSteps = 4.4f;

    /// <summary>
    /// Handles of the running routines, needed to stop them at once.
    /// </summary>
    private readonly List<Routine> counting = [];

    // In seconds; a countdown shows another time than has passed.
    private float _currentTime, _totalHuntDuration = -1, _lastPuzzleFound;
    /// <summary>
    /// The zero point of Elapsed. As a double it is subtracted at full precision before the result
    /// is narrowed to float.
    /// </summary>
    private double _startTime;

    private bool _gameStarted, _puzzleDetectingStarted;
    private Node? _nearbyPuzzleObject;
    private string? warningToastId;
    private Timer? endOfSteps;

    private static Vector3? _cameraPosition => InteractivePrefabs.Surroundings.CameraNode?.Position;

    private float Elapsed => (float)(Clock.Time - _startTime);

    /// <summary>
    /// A total duration of -1 stands for a game that hasn't been finished;
    /// ShowCongratulationWebsite opens its page only above 0.
    /// </summary>
    [Operation]
    public void ResetTimer()
    {
        (_currentTime, _totalHuntDuration, _startTime, _lastPuzzleFound) = (0, -1, Clock.Time, 0);
        _progressbar.SetTimeText("00:00");
    }

    /// <summary>
    /// Ends both distance routines at their next check of the flag and takes the warning away. The
    /// clock and the help run on, as they hang on _gameStarted.
    /// </summary>
    [Operation]
    public void DisablePuzzleDetection()
    {
        _puzzleDetectingStarted = false;
        Global.infoOverlay.RemoveToast(warningToastId);
        warningToastId = null;
    }

    /// <summary>Opens the win page again once all is found.</summary>
    [Operation]
    public void ShowCongratulationWebsite()
    {
        if (showWinWebsite && !_gameStarted && _totalHuntDuration > 0) _progressbar.ShowCongratulationMessage(_totalHuntDuration, _currentFoundSpecialObject);
    }

    /// <summary>The nearest piece that waits to be found, closer than so many metres.</summary>
    public Node? GetNearbyPuzzle(float distance)
    {
        if (_cameraPosition is not { } eye) return null;
        // The parameter shrinks to the best distance so far. Called with 20 and pieces at 12, 15
        // and 7 metres, it takes 12, skips 15 and returns the one at 7; of equally near ones the
        // first stays.
        Node? nearest = null;
        foreach (var piece in _spawnPoints)
        {
            if (!piece.Exists() || !piece.IsPuzzleListening()) continue;
            float away = Vector3.Distance(piece.Node.Position, eye);
            if (away < distance) (nearest, distance) = (piece.Node, away);
        }
        return nearest;
    }

    public void OnPuzzleCollected(bool isSpecialObject)
    {
        HideHints();
        if (isSpecialObject) _progressbar.UpdateSpecialItemText(++_currentFoundSpecialObject);
        else CountPiece();
        DisableVisualGuide();

        // Both kinds must be complete here, while CountPiece ends the game on normal pieces alone.
        // With 8 pieces and 2 special ones, the eighth piece reveals the prize, but the win page
        // waits for the second special one.
        if (_currentFoundPuzzles >= _currentPlacedSpawnPoints && _currentFoundSpecialObject >= _currentPlacedSpecialObject)
        {
            DisablePuzzleDetection();
            // The clock writes its text once a second and may have stopped, so the final time is
            // set here. A countdown keeps the time it shows.
            if (!useCountdownTimer) _progressbar.UpdateTimeText(Elapsed);
            if (!showWinWebsite) return;
            Logger.LogToConsole($"Scavenger hunt congratulation message: time: {_currentTime}, special: {_currentFoundSpecialObject}");
            if (openWebsiteAfterFinishCollecting) _progressbar.ShowCongratulationMessage(Elapsed, _currentFoundSpecialObject);
        }
        Logger.LogToUI(Logger.LogType.Logic,
            $"Scavenger hunt state: Normal Placed: {_currentPlacedSpawnPoints} Normal Found: {_currentFoundPuzzles} "
            + $"Special Placed: {_currentPlacedSpecialObject} Special Found: {_currentFoundSpecialObject}");
    }

    private void CountPiece()
    {
        _currentFoundPuzzles++;
        onPuzzleStateChanged.Raise(_currentPlacedSpawnPoints - _currentFoundPuzzles);
        // Quick finds earn more: with 10 pieces placed, a find after 20 seconds adds 10 / 20 * 100
        // = 50. The first second counts as a whole one, which also avoids a division by zero.
        _currentScore += (int)(_currentPlacedSpawnPoints / Math.Max(1, Elapsed) * 100);
        _progressbar.UpdateScoreText(_currentScore);
        float progress = _currentFoundPuzzles * 100f / Math.Max(1, _currentPlacedSpawnPoints);
        _progressbar.UpdateProgress(_currentFoundPuzzles, _currentPlacedSpawnPoints, progress);
        _lastPuzzleFound = Elapsed;
        if (_currentFoundPuzzles != _currentPlacedSpawnPoints) return;

        // Lets the clock and the help end at their next pass; together with the duration it also
        // unlocks ShowCongratulationWebsite.
        _gameStarted = false;
        _totalHuntDuration = Elapsed;
        RevealPrize();
        onGameEnd.Raise(100);
        if (!guideUserToTarget || !_nearbyVistaObject.Exists()) return;
        Global.guidingSplineManager.SetTarget(_nearbyVistaObject, PrizeReachedWithin, null);
        Global.guidingSplineManager.FadeInSplineFromCameraToTarget(forceFadeIn: true);
        DisablePuzzleDetection();
    }

    private void StartCounting()
    {
        // Set before the routines start, because their loops test these flags on entry and would
        // end at once.
        _gameStarted = _puzzleDetectingStarted = true;
        counting.AddRange(
        [
            StartRoutine(StartTimer()), StartRoutine(CheckNearbyObjects()),
            StartRoutine(CheckDistanceAndViewDirection()), StartRoutine(StartHelpCountdown()),
        ]);
    }

    private void StopCounting()
    {
        _gameStarted = false;
        // Clearing the flags isn't enough: a routine still waiting would find them set again after
        // a quick restart and run on beside its successor.
        foreach (var routine in counting) routine.Stop();
        counting.Clear();
        DisablePuzzleDetection();
        HideHints();
        DisableVisualGuide();
        _nearbyPuzzleObject = null;
    }

    private IEnumerator StartTimer()
    {
        var second = Wait.Seconds(1);
        bool hasWarned = false, hasEnded = false;
        _startTime = Clock.Time;
        _currentTime = useCountdownTimer ? countdown : 0;
        while (_gameStarted)
        {
            // Counting up reads the clock, while a countdown loses one each pass and so depends on
            // the wait of one second below.
            _currentTime = useCountdownTimer ? _currentTime - 1 : Elapsed;
            _progressbar.UpdateTimeText(_currentTime);
            // The condition stays true on later passes, so hasWarned, like hasEnded below, limits
            // its event to one a game.
            if (useCountdownTimer && _currentTime <= eventBeforeCountdownEnded && !hasWarned)
            {
                hasWarned = true;
                onCountdownBeforeEnded.Raise(0);
            }
            if (useCountdownTimer && _currentTime <= 0 && !hasEnded)
            {
                hasEnded = true;
                onCountdownTimerEnds.Raise(0);
                DisablePuzzleDetection();
                // Only hides the pieces; the numbers placed and found stay as they are.
                DisablePuzzleSpawns();
                HideHints();
                if (stopTimerAfterCountdown) _gameStarted = false;
            }
            yield return second;
        }
    }

    private IEnumerator CheckNearbyObjects()
    {
        var twoSeconds = Wait.Seconds(2);
        while (_puzzleDetectingStarted)
        {
            // Looked up every two seconds, so the stored piece can lag behind a find or a walk for
            // that long.
            _nearbyPuzzleObject = GetNearbyPuzzle(FarthestPiece);
            yield return twoSeconds;
        }
    }

    private IEnumerator CheckDistanceAndViewDirection()
    {
        Wait second = Wait.Seconds(1), twoSeconds = Wait.Seconds(2);
        while (_puzzleDetectingStarted)
        {
            if (InteractivePrefabs.Surroundings.CameraNode is not { } camera || !_nearbyPuzzleObject.Exists())
            {
                yield return twoSeconds;
                continue;
            }
            var way = _nearbyPuzzleObject.Position - camera.Position;
            if (way.Length() > areaDistanceWarning)
            {
                // The id is filled by the callback and cleared on coming near again, so a warning
                // that is known to be up isn't shown twice.
                if (warningToastId is null && areaWarningMessageTerm.Length > 0 && !_progressbar.IsPageOpen)
                    Global.infoOverlay.ShowTerm(areaWarningMessageTerm, onShowComplete: id => warningToastId = id);
                yield return second;
                continue;
            }
            Global.infoOverlay.RemoveToast(warningToastId);
            warningToastId = null;
            // 1 when the camera looks straight at the piece, 0 when it is at the side, -1 behind.
            // At almost no distance normalising would give no usable direction, so 0 is taken.
            float straightness = way.Length() > 1e-5f ? Vector3.Dot(Vector3.Normalize(way), camera.Forward) : 0;
            _progressbar.AnimatePuzzleIcon(straightness, enablePuzzleIconHelper, enableVignetteHelper);
            // The icon beats faster the better the aim: 0.35 seconds straight ahead, 1.25
            // sideways, 2.05 with the piece behind.
            yield return Wait.Seconds(Math.Clamp(1.2f - straightness, 0.3f, 2) + 0.05f);
        }
    }

    /// <summary>Whoever stands beside a piece needs no more help in this game. No hint lies over a page; its time goes on.</summary>
    private IEnumerator StartHelpCountdown()
    {
        var second = Wait.Seconds(1);
        while (_gameStarted)
        {
            // With a setting of 30, the direction hint appears after 15 seconds without a find and
            // gives way to the steps after 30; a find starts the wait anew through
            // _lastPuzzleFound.
            float waiting = Elapsed - _lastPuzzleFound;
            if (_progressbar.IsPageOpen) HideHints();
            else if (waiting >= helpCountdownInSecounds / 2 && GetNearbyPuzzle(NearEnough) != null) yield break;
            else if (waiting >= helpCountdownInSecounds)
            {
                // Called every second, but does nothing while steps are visible. Once their time
                // is over, the next call lays them anew from where the visitor stands.
                EnableAndUpdateVisualGuide();
                directionHintNotification.OrNull()?.HideInfoOverlay();
                footprintHintNotification.OrNull()?.ShowInfoOverlay();
            }
            else if (waiting >= helpCountdownInSecounds / 2) directionHintNotification.OrNull()?.ShowInfoOverlay();
            yield return second;
        }
    }

    private void HideHints()
    {
        directionHintNotification.OrNull()?.HideInfoOverlay();
        footprintHintNotification.OrNull()?.HideInfoOverlay();
    }

    private void EnableAndUpdateVisualGuide()
    {
        if (!visualGuideObject.Exists() || visualGuideObject.Active || !_nearbyPuzzleObject.Exists() || _cameraPosition is not { } eye) return;
        // Where the camera has lost the floor, the game still stands on it.
        float floor = (Global.arCalibrationManager.lowestGroundPlane.OrNull()?.Node ?? Node).Position.Y + StepsAboveFloor;
        var way = _nearbyPuzzleObject.Position - eye;
        visualGuideObject.Position = eye with { Y = floor };
        // Without its height the direction is level, so a piece high on a wall doesn't tilt the
        // steps.
        visualGuideObject.Rotation = Angles.Look(way with { Y = 0 }, Vector3.UnitY);
        visualGuideObject.Active = true;
        endOfSteps = Timers.After(SecondsOfSteps, DisableVisualGuide);
    }

    private void DisableVisualGuide()
    {
        // A timer left from earlier steps would otherwise cut the next ones short.
        endOfSteps?.Abort();
        if (visualGuideObject.Exists()) visualGuideObject.Active = false;
    }
}
