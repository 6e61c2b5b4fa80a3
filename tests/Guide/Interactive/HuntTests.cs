/*
 * Plays small scavenger hunts by moving the eye. Begin puts up the game with its spots and a
 * prize, ties its events to the log and lets it start; Find then steps up to one spot until its
 * distance trigger fires, and steps back. Results are read from the texts of the view, from Heard,
 * from the toasts and from the spots still waiting. Begin already lets the game run for a short
 * while, which the times in the tests have to allow for.
 */
using System.Globalization;
using System.Numerics;

namespace Lumavo.Tests.Interactive;

/// <summary>Hunts in a scene of their own.</summary>
public sealed class HuntTests : InteractiveTest
{
    /// <summary>
    /// Must stay below the trigger distance of 1 that Begin gives to the spots.
    /// </summary>
    private const float Reach = 0.5f;

    private Node prize = null!;

    private static ScavengerHuntProgressbar View => Global.scavengerHuntProgressbar;

    private ScavengerHuntGameController Game => Scene.Find<ScavengerHuntGameController>(includeInactive: true)!;

    /// <summary>
    /// Looked up anew at each use, and finding a spot changes it. Loops that find or move pieces
    /// therefore take an array first.
    /// </summary>
    private IEnumerable<ScavengerHuntSpawnPoint> Waiting => Scene.FindAll<ScavengerHuntSpawnPoint>().Where(piece => piece.IsPuzzleListening());

    [Fact]
    public void Half_of_many_pieces_are_in_play_and_the_last_one_reveals_the_prize()
    {
        // Of nine pieces five are in play, half rounded up, and the star isn't counted. Hunts of
        // up to three pieces, as in other tests here, use them all.
        Begin(pieces: 9, stars: 1);
        Assert.Equal("0/5", Says("PuzzleAmountText"));
        Assert.False(prize.Active);

        foreach (var piece in Waiting.Where(piece => !piece.isSpecialObject).ToArray()) Find(piece);
        Assert.Equal("5/5", Says("PuzzleAmountText"));
        Assert.True(prize.Active);
        // The numbers are the pieces still to be found, from 4 after the first down to 0, and the
        // end follows the last one.
        Assert.Equal("begin 4 3 2 1 0 over ", Heard);
        Assert.DoesNotContain("win", Page);

        // Only the star is still waiting. It can be found after the end and then adds special=1 to
        // the address of the page.
        Find(Waiting.Single());
        Assert.Matches(@"^hunt/win-en\.html\?user=.*&station=.+&time=\d+.*&special=1$", Page);
    }

    [Fact]
    public void A_new_game_is_like_the_first()
    {
        Begin(pieces: 3);
        Find(Waiting.First());
        Game.StartGame();
        Host.Run(1.1);
        Assert.Equal(3, Waiting.Count());
        Assert.Equal(("0/3", "00:01"), (Says("PuzzleAmountText"), Says("TimeText")));
        Find(Waiting.First());
        Assert.Equal("1/3", Says("PuzzleAmountText"));
    }

    /// <summary>They would keep its pictures in memory for the rest of the day.</summary>
    [Fact]
    public void Nothing_of_a_hunt_that_was_left_goes_on_listening()
    {
        Begin(pieces: 3);
        foreach (var piece in Waiting.ToArray())
        {
            piece.Node.SetParent(Scene, keepWorldPose: true);
            // Taken out of the hunt and put first, the pieces are destroyed apart from their game
            // and ahead of it. Even in this order they must let go of the static toolbar event.
            piece.Node.SiblingIndex = 0;
        }
        Scene.DestroyNow();
        Assert.DoesNotContain(EditToolbar.onShowToolbar!.GetInvocationList(), listener => listener.Target is Component { IsDestroyed: true });
    }

    [Fact]
    public void The_way_to_the_prize_ends_with_the_next_game()
    {
        Begin(pieces: 1);
        Find(Waiting.Single());
        Assert.Equal((prize, prize), (Global.directionIndicator.GetCurrentTarget(), Global.guidingSplineManager.GetTarget()));
        Game.StartGame();
        Host.Run(3);
        Assert.Equal((null, null), (Global.directionIndicator.GetCurrentTarget(), Global.guidingSplineManager.GetTarget()));
    }

    [Fact]
    public void Who_goes_on_from_the_prize_is_led_to_the_next_scene()
    {
        Begin(pieces: 1);
        Find(Waiting.Single());
        var next = Global.objectsOrigin.Child("next");
        next.Position = new(0, 0, 30);
        // The way now belongs to somebody else. The hunt that ends below may clear only a target
        // that it set itself.
        Global.guidingSplineManager.SetTarget(next, 1, null);
        Scene.Active = false;
        Host.Run(3);
        Assert.Equal(next, Global.guidingSplineManager.GetTarget());
    }

    [Fact]
    public void Who_finds_nothing_gets_a_hint_and_then_steps_towards_the_nearest_piece()
    {
        Begin(pieces: 1);
        Host.Run(16);
        Assert.Contains("ScavengerHunt.LookRound", Toasts);
        // That makes 31 seconds without a find: the first hint came within 16, and now the second
        // one takes its place.
        Host.Run(15);
        Assert.Contains("ScavengerHunt.FollowSteps", Toasts);
        Assert.DoesNotContain("ScavengerHunt.LookRound", Toasts);
        var steps = Scene.FindNode("steps")!;
        Assert.True(steps.Active);
        // Above 0.9 means that the steps point to the piece with less than about 26 degrees of
        // error.
        Assert.True(Vector3.Dot(steps.Forward, Vector3.Normalize(Waiting.Single().Node.Position - steps.Position)) > 0.9f);
        Find(Waiting.Single());
        Assert.False(steps.Active);
        Assert.Empty(Toasts);
    }

    /// <summary>The warning has come before, and the hint's time while they read.</summary>
    [Fact]
    public void Nothing_lies_over_the_rules_while_somebody_reads_them()
    {
        Begin(pieces: 1);
        // Nobody has led through the introduction here.
        Global.uiManager.openViewControllers.RemoveAll(static view => view != View);
        Eye = Waiting.Single().Node.Position - new Vector3(0, 0, 16);
        Host.Run(4);
        Assert.Equal("ScavengerHunt.TooFar", Seen());
        View.ShowWebView("hunt/rules.html");
        Host.Run(0.1);
        Assert.Equal("", Seen());
        // Together with the 4 seconds before, this goes beyond the 31 after which the steps are
        // known to appear. Their hint has to wait until the rules are closed, and then shows up
        // with the warning.
        Host.Run(28);
        Assert.Equal("", Seen());
        View.GoBack();
        Host.Run(1.1);
        Assert.Equal("ScavengerHunt.TooFar ScavengerHunt.FollowSteps", Seen());

        // Counts only toasts that are switched on, whereas Toasts also lists those that are merely
        // hidden.
        static string Seen() => string.Join(" ", Global.infoOverlay.Toasts.Where(toast => toast.Node.Active).Select(toast => toast.currentTerm));
    }

    [Fact]
    public void Who_strays_is_called_back_once()
    {
        Begin(pieces: 1);
        Eye = Waiting.Single().Node.Position - new Vector3(0, 0, 16);
        Host.Run(4);
        Assert.Equal(["ScavengerHunt.TooFar"], Toasts);
        // At 16 units the warning came; 12 are near enough for it to go away within the 3 seconds.
        Eye = Waiting.Single().Node.Position - new Vector3(0, 0, 12);
        Host.Run(3);
        Assert.Empty(Toasts);
    }

    [Fact]
    public void Against_the_clock_a_hunt_can_be_lost_and_played_again()
    {
        Begin(pieces: 2, settings: """, "useCountdownTimer": true, "countdown": 20, "eventBeforeCountdownEnded": 5, "stopTimerAfterCountdown": true""");
        Assert.Equal("00:19", Says("TimeText"));
        // The game has had less than a second or so of its 20 in Begin. After 14.1 more about 5
        // are left, where the event before the end is due, and another 5.1 bring it to zero.
        Host.Run(14.1);
        Assert.EndsWith("hurry ", Heard);
        Host.Run(5.1);
        Assert.EndsWith("late ", Heard);
        Assert.Equal("00:00", Says("TimeText"));
        Assert.Empty(Waiting);

        Game.StartGame();
        Host.Run(3.1);
        // 20 less 3.1 gives 16.9, of which the whole seconds are shown: the new game has its full
        // time again.
        Assert.Equal("00:16", Says("TimeText"));
        Assert.Equal(2, Waiting.Count());
    }

    [Fact]
    public void Authors_at_work_see_the_prize_and_no_game()
    {
        Begin(pieces: 2);
        Global.editToolbar.Show(true);
        Host.Run(0.5);
        Assert.True(prize.Active);
        Assert.Empty(Waiting);
        Assert.False(View.isVisible);
        // Closing the toolbar starts a game afresh, with the prize hidden and nothing found.
        Global.editToolbar.Show(false);
        Host.Run(1.5);
        Assert.False(prize.Active);
        Assert.Equal("0/2", Says("PuzzleAmountText"));
    }

    /// <summary>
    /// Fractions are cut off, so 5.9 shows as 05. A negative time is split like a positive one and
    /// gets a single sign in front: -754 is 12 times 60 plus 34.
    /// </summary>
    [Theory]
    [InlineData(5.9f, "00:05")]
    [InlineData(754.2f, "12:34")]
    [InlineData(-3, "-00:03")]
    [InlineData(-754, "-12:34")]
    public void Times_are_minutes_and_whole_seconds(float time, string shown)
    {
        View.UpdateTimeText(time);
        Assert.Equal(shown, Says("TimeText"));
    }

    private static string[] Toasts => [.. Global.infoOverlay.Toasts.Select(toast => toast.currentTerm!).Where(term => term.StartsWith("ScavengerHunt"))];

    private static string Says(string element) => View.Node.FindNode(element)!.Find<TextGraphic>(includeInactive: true)!.Text;

    /// <summary>The page that the button leads to.</summary>
    private static string Page => View.CurrentPage;

    private void Begin(int pieces, int stars = 0, string settings = "")
    {
        Preferences.Set("ScavengerHuntTutorial", 1);
        // The scene stays off until the prize, the tags and the game are all there, so that the
        // hunt doesn't start half built. Switching it on further down begins the game.
        Scene.Active = false;
        Global.contentManager.currentScene = null;
        Global.arSceneManager.currentARSceneGO = Scene;
        prize = Scene.Child("prize");
        prize.Tag = ARSceneManager.ObjectTag;
        // The spots stand 3 units apart from -6 onwards, so the eye at one of them can't set off
        // its neighbour at a distance of 1. Numbers from the count of pieces upwards become stars.
        string spots = string.Concat(Enumerable.Range(0, pieces + stars).Select(number => string.Create(CultureInfo.InvariantCulture, $$"""
            {"id": "spot-{{number}}", "parent": "thing", "position": [{{number * 3 - 6}}, 0, 0], "components": [
              {"type": "ContentTriggeredByDistance", "distance": 1, "distanceCheckInterval": 0.1},
              {"type": "ScavengerHuntSpawnPoint", "isSpecialObject": {{(number < pieces ? "false" : "true")}}}]},
            """)));
        var game = PutUp($$"""
            {"type": "ScavengerHuntGameController", "visualGuideObject": "steps", "directionHintNotification": "look", "footprintHintNotification": "follow",
             "areaWarningMessageTerm": "ScavengerHunt.TooFar", "onGameStart": "log.Write('begin')", "onPuzzleStateChanged": "log.Write(event)", "onGameEnd": "log.Write('over')",
             "onCountdownBeforeEnded": "log.Write('hurry')", "onCountdownTimerEnds": "log.Write('late')"{{settings}}},
            {"type": "ContentNotificationTrigger", "id": "look", "notificationTerm": "ScavengerHunt.LookRound"},
            {"type": "ContentNotificationTrigger", "id": "follow", "notificationTerm": "ScavengerHunt.FollowSteps"}
            """, spots + """{"id": "steps", "parent": "thing", "active": false},""");
        game.Tag = ARSceneManager.ObjectTag;
        Scene.Active = true;
        Host.Run(1.2);
    }

    /// <summary>
    /// The triggers look every 0.1 seconds, so 0.3 are enough to notice the eye. It then returns to
    /// a place 10 units off the row, out of reach of the spots.
    /// </summary>
    private static void Find(ScavengerHuntSpawnPoint piece)
    {
        Eye = piece.Node.Position + new Vector3(0, Reach, 0);
        Host.Run(0.3);
        Eye = new(0, 0, -10);
        Host.Run(0.2);
    }
}
