/*
 * Moves the camera over the floor plan and checks which room the card names and whether its story
 * is offered. `LayPlan` calibrates the hall and ties the plan to the world, `StandAt` walks to a
 * spot, and `Manager.SelectStation` accepts the offer. Other tests scan boards instead, to see
 * when the hall must come first and what a reset forgets.
 */
namespace Lumavo.Tests.Editions;

/// <summary>By the floor plan: where the visitor is, and what is offered there.</summary>
public sealed class RoomTests : HouseTest
{
    /// <summary>
    /// Plan and visitor are turned by the same angle, so one list of spots serves all four cases.
    /// Most spots lie close to a wall or corner, where a wrong turn or a swapped axis would land in
    /// the next room; (0, -14) is outside the house.
    /// </summary>
    [Theory]
    [InlineData(0), InlineData(31), InlineData(-45), InlineData(118)]
    public void Each_room_is_known_to_its_corners_however_the_plan_lies(float turn)
    {
        LayPlan(turn);
        (float X, float Z, string Room)[] spots =
        [
            (0, 0, "K13"), (8.6f, 0, "K13"), (-8.6f, -2.6f, "K13"), (3.4f, -3.4f, "K04"), (8.6f, -8.6f, "K04"),
            (9.4f, 2.6f, "K07"), (-14.6f, 8.6f, "K08"), (0, -8.6f, "K01"), (0, -14, ""),
        ];
        foreach (var (x, z, room) in spots)
        {
            StandAt(x, z, turn);
            // The spot is compared along with the room so that a failure tells where it happened.
            Assert.Equal((x, z, room), (x, z, Room));
        }
    }

    [Fact]
    public void The_hall_comes_first_and_then_every_room_offers_its_story()
    {
        Calibrate("001");
        Assert.True(Offers);
        InFrame(Manager.SelectStation);
        Assert.Equal("002", Station);
        Assert.False(Offers);

        // Who scans another room's board hears that the hall comes first, and goes on looking for that.
        ScanBoard("005");
        Assert.Equal("002", Station);

        LayPlan();
        StandAt(0, 0);
        // No offer here, for the hall's own story is the one that is open.
        Assert.Equal(("K13", false), (Room, Offers));
        StandAt(6, -6);
        Assert.Equal(("K04", true), (Room, Offers));
        InFrame(Manager.SelectStation);
        Assert.Equal(("004", false), (Station, Offers));
    }

    /// <summary>
    /// Having found the hall outlasts leaving the station and switching on again, so board 005 is
    /// accepted. `Manager.Reset` ends that, and the same board then leaves the station at 001.
    /// </summary>
    [Fact]
    public void Whoever_has_found_the_hall_may_begin_anywhere_and_the_next_visitor_may_not()
    {
        LayPlan();
        InFrame(() => Assert.True(Global.stationVisit.Leave()));
        SwitchOn("002");
        ScanBoard("005");
        Assert.Equal("005", Station);

        InFrame(Manager.Reset);
        SwitchOn("001");
        ScanBoard("005");
        Assert.Equal("001", Station);
    }

    /// <summary>
    /// The chosen story is held back for a while, and for its own room alone. About 10.1 seconds
    /// after the choice K04 still offers nothing, though K08 did in between; after about 20.6
    /// seconds it offers again.
    /// </summary>
    [Fact]
    public void A_story_that_isnt_found_is_offered_again_and_other_rooms_meanwhile()
    {
        LayPlan();
        StandAt(6, -6);
        InFrame(Manager.SelectStation);
        Host.Run(10);
        Assert.False(Offers);
        StandAt(-12, 6);
        Assert.Equal(("K08", true), (Room, Offers));
        StandAt(6, -6);
        Assert.False(Offers);
        Host.Run(10.5);
        Assert.True(Offers);
    }

    /// <summary>
    /// Two ways to have no story: K04 has no entry, and K08 leads to a station that does not exist.
    /// Both must leave the hall open, and each has its own warning.
    /// </summary>
    [Fact]
    public void A_room_without_a_story_leaves_everything_as_it_was()
    {
        LayPlan();
        Manager.stations.RemoveAll(entry => entry.key == "K04");
        Manager.stations.Find(entry => entry.key == "K08")!.value = "999";
        foreach (var (x, z) in new[] { (6f, -6f), (-12f, 6f) })
        {
            StandAt(x, z);
            Assert.False(Offers);
            InFrame(Manager.SelectStation);
            Assert.Equal("002", Station);
        }
        Assert.Contains(Warnings, text => text.Contains("K04"));
        Assert.Contains("Station not found", Warnings);
    }

    /// <summary>
    /// In the hall an exit of this name lays the plan; at the first station it must not take away
    /// the offer that leads to the hall.
    /// </summary>
    [Fact]
    public void An_exit_in_the_first_scene_hides_nothing_of_the_way()
    {
        Calibrate("001");
        new Node("my-exit-K13").Add(new RoomExitBehaviour());
        Host.Run(0.1);
        Assert.True(Offers);
        InFrame(Manager.SelectStation);
        Assert.Equal("002", Station);
    }

    /// <summary>
    /// The card has to vanish, not stay with an empty text, and must return with the next room.
    /// </summary>
    [Fact]
    public void Outside_the_house_no_card_says_where_one_is()
    {
        LayPlan();
        StandAt(0, 0);
        Assert.True(Manager.roomIndicator!.Node.ActiveInTree);
        StandAt(0, -14);
        Assert.False(Manager.roomIndicator.Node.ActiveInTree);
        StandAt(6, -6);
        Assert.True(Manager.roomIndicator.Node.ActiveInTree && Offers);
    }

    [Fact]
    public void The_next_visitor_begins_with_the_introduction_at_the_entrance()
    {
        LayPlan();
        StandAt(6, -6);
        InFrame(Manager.Reset);
        Host.Run(1);
        Assert.Equal(("001", false, true), (Station, Calibration.IsAREnabled, Global.onboardingController.isVisible));
        Assert.False(Manager.RoomTracking.signsParent!.Active);
    }

    /// <summary>
    /// Skips the camera and hands the station over as if its code had been read. The id must be in
    /// the database.
    /// </summary>
    private static void ScanBoard(string station) =>
        InFrame(() => Calibration.SetStationFromQR(Global.databaseManager.stations.Find(candidate => candidate.stationID == station)!));
}
