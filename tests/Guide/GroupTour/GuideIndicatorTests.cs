/*
 * Checks the guide's guest pill and its card, and when a tour that was begun goes on or starts
 * anew. The pill tests write counts straight into the indicator or measure rectangles on a small
 * phone. The tour tests share one path: Lead enters the group edition as guide, OpenGroup sets two
 * expected guests, SeeFirst or See finishes stations, the clock is stepped on, and AssertGoesOn
 * looks at what became of the first station. Lead has to come first, since the other helpers work
 * on the managers of the running program.
 */
namespace Lumavo.Tests.GroupTour;

/// <summary>What the guide reads about the guests, and when the tour may start.</summary>
public sealed class GuideIndicatorTests : GuideTest
{
    /// <summary>
    /// Looked up at each use and not kept in a field, so the helpers also reach the current
    /// instance after Restart.
    /// </summary>
    private static Global Global => Global.Instance;

    private static GuideIndicatorController Indicator => Global.guideIndicatorController;

    /// <summary>
    /// The missing number is a difference: 3 expected and 1 connected give "2 guests", 3 and 2 the
    /// singular "1 guest", and 3 connected with 2 calibrated leave 1 to look for. The cases also
    /// fix which status wins: 3 connected for 2 expected is incorrectGuestNumber although one is
    /// uncalibrated too, and 0 of 0 is noGuestsSet, not ready.
    /// </summary>
    [Theory]
    [InlineData(3, 1, 1, true, ConnectionStatus.missingGuests, "2 guests are missing")]
    [InlineData(3, 2, 2, true, ConnectionStatus.missingGuests, "1 guest is missing")]
    [InlineData(3, 3, 2, true, ConnectionStatus.guestsNotScanned, "Still looking for the board: 1")]
    [InlineData(3, 3, 3, true, ConnectionStatus.allGuestsReady, "All guests are ready")]
    [InlineData(3, 3, 3, false, ConnectionStatus.notAllContentDownloaded, "Some guests still load")]
    [InlineData(2, 3, 2, true, ConnectionStatus.incorrectGuestNumber, "More guests came than you set")]
    [InlineData(0, 0, 0, true, ConnectionStatus.noGuestsSet, "How many guests?")]
    public void The_pill_says_what_is_still_missing(int expected, int connected, int calibrated, bool hasContent, ConnectionStatus status, string words)
    {
        Enter("../../editions/group");
        UserManager.CurrentPersona = new Guide();
        Host.Run(0.1);
        ConnectionStatus? last = null;
        // Keeps just the latest status, so whatever SetExpectedGuests may raise by itself is
        // overwritten by the update below.
        Indicator.guestStatusEvent += raised => last = raised;
        Indicator.SetExpectedGuests(expected);
        (Indicator.connectedPeerCount, Indicator.calibratedPeerCount, Indicator.allPeersHaveDownloadedContent) = (connected, calibrated, hasContent);
        // No frame runs between setting the three values and this call, so the status is worked
        // out from exactly the numbers of the test case.
        Indicator.UpdateGuestCounter();
        Assert.Equal(status, last);
        Assert.Contains(Scenes.FindAll<RichLabel>(), label => label.Text == words && label.Node.ActiveInTree);
    }

    /// <summary>Large letters push how far one is below the buttons, where the pill stands, too.</summary>
    [Theory]
    [InlineData(ScreenOrientation.Portrait, 1), InlineData(ScreenOrientation.Portrait, 1.8f)]
    [InlineData(ScreenOrientation.LandscapeLeft, 1), InlineData(ScreenOrientation.LandscapeLeft, 1.8f)]
    public void It_has_a_place_of_its_own_on_the_map(ScreenOrientation held, float letters)
    {
        LeadOnSmallPhone(held, letters);
        Global.databaseManager.LoadFromParsedJSON(new() { stations = [new() { stationID = "001", stationIDInt = 1, scenes = [new() { active = true }] }] });
        Host.Run(1);
        // Makes sure that the progress display is there at all; without it the loop below could
        // pass for want of a neighbour.
        Assert.Contains(Scenes.FindAll<StaysInView>(), static part => part.Node.Name == "Progress");
        // Single also fails if two active nodes bear this name. The pill is then told from the
        // other parts by its rectangle.
        var pill = Scenes.FindNodes("Guests").Single(static node => node.ActiveInTree).Rect;
        foreach (var other in Scenes.FindAll<StaysInView>().Where(other => other.Node.Rect != pill))
            Assert.False(UIPushAway.AreaOf(pill).Overlaps(UIPushAway.AreaOf(other.Node.Rect)), $"lies on {other.Node.Name}");
    }

    /// <summary>All below its head can be scrolled to, and the slider needs no scrolling.</summary>
    [Theory]
    [InlineData(ScreenOrientation.Portrait, 1), InlineData(ScreenOrientation.Portrait, 1.8f)]
    [InlineData(ScreenOrientation.LandscapeLeft, 1), InlineData(ScreenOrientation.LandscapeLeft, 1.8f)]
    public void However_many_guests_its_card_stays_on_the_screen(ScreenOrientation held, float letters)
    {
        LeadOnSmallPhone(held, letters);
        Indicator.Open(true);
        Indicator.SetExpectedGuests(24);
        Host.Run(1);
        var slider = Scenes.FindNodes("ExpectedGuests").Single();
        var view = slider.Above<ScrollView>()!;
        var card = UIPushAway.AreaOf(view.Node.Parent!.Rect);
        Assert.InRange(card.Y, 0, Screen.Height);
        Assert.InRange(card.Top, 0, Screen.Height);
        // Compares the handle with the visible part of the scroll view. Two opposite corners
        // inside are enough, as both areas are upright rectangles.
        var (seen, knob) = (UIPushAway.AreaOf(view.Viewport!), UIPushAway.AreaOf(slider.Get<Slider>()!.Handle!));
        Assert.True(seen.Contains(knob.Position) && seen.Contains(knob.Position + knob.Size), "The slider is cut off.");
    }

    /// <summary>The guide's program ends in between.</summary>
    [Theory, InlineData(2, true), InlineData(20, false)]
    public void The_next_group_begins_the_tour_anew_but_not_one_whose_guide_was_away_for_a_moment(int minutes, bool goesOn)
    {
        Lead();
        OpenGroup();
        SeeFirst();
        Restart();
        Lead();
        // The minutes pass after the restart but before the group is opened again, so the pause
        // has to be measured from something that outlived the restart.
        for (int minute = 0; minute < minutes; minute++) Host.Step(60);
        OpenGroup();
        AssertGoesOn(goesOn);
    }

    /// <summary>The program stays open, with the number of its guests.</summary>
    [Theory, InlineData(2, true), InlineData(12, false)]
    public void Another_group_comes_after_a_night_but_not_after_a_long_lunch(int hours, bool goesOn)
    {
        Lead();
        OpenGroup();
        SeeFirst();
        // Neither a restart nor a new OpenGroup happens here: 2 hours keep the tour and 12 reset
        // it through the passing of time alone.
        for (int hour = 0; hour < hours; hour++) Host.Step(3600);
        AssertGoesOn(goesOn);
    }

    /// <summary>Likewise; some places open in the evening.</summary>
    [Theory, InlineData(20, false, true), InlineData(40, false, false), InlineData(40, true, true)]
    public void Another_group_comes_soon_after_the_last_place_of_the_day(int minutes, bool hasEvening, bool goesOn)
    {
        Lead();
        OpenGroup();
        var tour = Global.databaseManager.stations;
        // Puts the opening of the last station two hours ahead, so IsOpen leaves it out of the
        // loop below and the tour still has a place to come. That is why 40 minutes reset the tour
        // without it but not with it.
        if (hasEvening) tour[^1].fromDateTime = Clock.Now.AddHours(2).ToString("s");
        foreach (var station in tour.Where(station => station.IsOpen())) See(station);
        for (int minute = 0; minute < minutes; minute++) Host.Step(60);
        AssertGoesOn(goesOn);
    }

    private static void Lead()
    {
        Enter("../../editions/group");
        UserManager.CurrentPersona = new Guide();
        Host.Run(1);
    }

    private static void OpenGroup()
    {
        Indicator.SetExpectedGuests(2);
        Host.Run(1);
    }

    private static void SeeFirst()
    {
        var first = Global.databaseManager.stations[0];
        See(first);
        // Proves that the tour has moved on; otherwise AssertGoesOn couldn't tell a tour that was
        // reset from one that never advanced.
        Assert.NotEqual(first, Global.contentManager.currentStation);
    }

    private static void See(StationRecord station)
    {
        // The order matters: the station has to be the current one before it is marked as
        // finished, and AdvanceStationProgress then acts on that mark.
        Global.contentManager.BeginAt(station);
        Global.contentManager.currentStationFinished = true;
        Global.contentManager.AdvanceStationProgress();
        Host.Run(2);
    }

    private static void AssertGoesOn(bool goesOn)
    {
        var first = Global.databaseManager.stations[0];
        // Both halves must agree. A tour that goes on has the first station visited and not
        // current, (true, false); one begun anew has it unvisited and current, (false, true). A
        // reset of only one of the two fails.
        Assert.Equal((goesOn, !goesOn), (Global.contentManager.IsVisited(first), first.Equals(Global.contentManager.currentStation)));
    }

    [Fact]
    public void It_comes_and_goes_with_the_guide()
    {
        // No frame runs between a change of persona and the check, so the pill has to follow at
        // once.
        Enter("../../editions/group");
        Assert.False(IsThere());
        UserManager.CurrentPersona = new Guide();
        Assert.True(IsThere());
        UserManager.CurrentPersona = new Guest();
        Assert.False(IsThere());
        UserManager.CurrentPersona = new Guide();
        Assert.True(IsThere());

        static bool IsThere() => Scenes.FindNodes("Guests").Any(node => node.ActiveInTree);
    }

    private void LeadOnSmallPhone(ScreenOrientation held, float letters)
    {
        // Device, orientation and letter size are set before the edition is entered, so the layout
        // is built under them from the start.
        TakeUp(DeviceProfile.SmallPhone);
        Screen.Hold(held);
        Device.FontScale = letters;
        Enter("../../editions/group");
        UserManager.CurrentPersona = new Guide();
    }
}
