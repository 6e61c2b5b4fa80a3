/*
 * Plays an author who adds, orders, dates, moves and deletes the places of the demo. The
 * constructor takes on the Creator persona and opens the page of places; most tests then call Open
 * with a station's id and work through buttons and popups. After an action the host runs for a
 * while, and the test compares the station records with every view that depends on them, such as
 * the list, the tour and the map. Since a place owns scenes and texts, several tests also check
 * what becomes of those.
 */
namespace Lumavo.Tests.Authoring;

/// <summary>An author before the places of the demo.</summary>
public sealed class StationEditorTests : ArTest
{
    public StationEditorTests() : base(seesCamera: true)
    {
        UserManager.CurrentPersona = new Creator();
        InFrame(Global.timebaseManager.GoToStationsScreen);
        Assert.True(Host.RunUntil(() => Page.Shown.Any(), 20), "The places aren't listed.");
        Host.Run(1);
    }

    private static StationOrganizer Page => Global.stationOrganizer;

    private static DatabaseManager Database => Global.databaseManager;

    private static StationListItemManager Editor => (StationListItemManager)Page.openedListItemDetailView!;

    private static StationRecord Station(string id) => Database.stations.Find(station => station.stationID == id)!;

    /// <summary>
    /// The ids in the order in which the database holds the places; being computed anew on each
    /// use, it has to be stored before a change to compare with.
    /// </summary>
    private static string[] Order => [.. Database.stations.Select(station => station.stationID)];

    private static void Open(string id)
    {
        InFrame(() => Page.Open(Station(id)));
        Host.Run(1);
    }

    [Fact]
    public void The_list_tells_a_distance_once_somebody_knows_where_the_author_is()
    {
        Assert.DoesNotContain(Notes(), static text => text.StartsWith("Camera · ", StringComparison.Ordinal));
        var here = Station("102");
        // The position is exactly that of station 102, so its distance must read 0 m.
        Engine.Location.Feed(new(here.latitude, here.longitude, 0, 4, 4, Clock.UtcNow), 0);
        Host.Run(0.1);
        // The notes are made when the list is built, so it is refreshed after the position has
        // come in.
        InFrame(() => Page.RefreshItemList().Forget());
        Host.Run(1);
        Assert.Contains("Camera · 0 m", Notes());

        static IEnumerable<string> Notes() => Page.Node.FindAll<TextGraphic>().Select(static text => text.Text);
    }

    [Fact]
    public void A_new_place_stands_where_its_author_does_and_opens_with_its_first_scene()
    {
        string[] before = Order;
        var button = Global.timebaseManager.Node.FindNode("Button.AddContent")!;
        InFrame(() => Pointer.Click(button));
        // A second click right in the next frame must not add another place. The comparison of
        // Order below allows for one new id only.
        InFrame(() => Pointer.Click(button));
        Host.Run(1);
        var added = Database.stations[^1];
        var here = Global.currentLocationManager.GetCurrentLocation();
        Assert.Equal([.. before, added.stationID], Order);
        Assert.Equal(added, Editor.stationRecord);
        Assert.Equal((here.latitude, here.longitude, 1), (added.latitude, added.longitude, added.scenes.Count));
        // A place that stood in the database but not in the tour would be missing for visitors, so
        // both lists must end with it.
        Assert.Equal(added, Database.tours.Single().stations[^1]);
        Assert.True(Database.dataChanged);
    }

    [Fact]
    public void Another_number_moves_the_others_up_in_the_tour_the_list_and_on_the_map()
    {
        Open("104");
        // 104 goes to the front and the rest keep their order among themselves. Order is read here
        // before the move.
        string[] wanted = ["104", .. Order.Where(id => id != "104")];
        Touch("Editor.Place.Order");
        // The dropdown counts from 0, so this is the first position in the tour.
        InFrame(() => Global.genericPopup.Node.Find<Dropdown>()!.Value = 0);
        Touch("OK");
        Host.Run(0.5);
        Assert.Equal(wanted, Order);
        Assert.Equal(wanted, Page.Shown.Select(item => item.station.stationID));
        Assert.Equal(wanted, Database.tours.Single().stations.Select(station => station.stationID));
        // The markers on the map follow the same order as the stations and have to be brought in
        // line, too.
        Assert.Equal("104", Global.mapController.stationMarkers[0].station.stationID);
        Page.filterListInput.Text = "1";
        Assert.Contains(Station("104"), Page.Shown.Select(item => item.station));
    }

    /// <summary>
    /// Every row starts from 1 to 14 May. A tour of one day is allowed, so the first day may be the
    /// 14th and the last day the 1st, but a first day on the 15th lies behind the end and leaves
    /// its own field empty while the last day stays.
    /// </summary>
    [Theory]
    [InlineData("From", 14, "2027/05/14", "2027/05/14")]
    [InlineData("From", 15, "", "2027/05/14")]
    [InlineData("To", 1, "2027/05/01", "2027/05/01")]
    [InlineData("To", 31, "2027/05/01", "2027/05/31")]
    public void A_first_day_after_the_last_one_empties_the_field(string end, int day, string from, string to)
    {
        var station = Station("104");
        (station.fromDateTime, station.toDateTime) = ("2027/05/01", "2027/05/14");
        Open("104");
        Touch("Editor.Place." + end);
        // Removing the first day beforehand shows that an empty result on the 15th isn't the old
        // day put back.
        if (end == "From") Touch("Button.x");
        var picker = Global.genericPopup.Node.Find<DatePicker>()!;
        // The picker may be hidden after the day was removed; only then is the field touched
        // again, as its inputs are needed next.
        if (!picker.Node.ActiveInTree) Touch("Editor.Place." + end);
        InFrame(() =>
        {
            var fields = picker.Node.FindAll<TextField>();
            (fields[0].Text, fields[1].Text) = ($"{day}", "2027");
            // The months count from 0, so 4 is May.
            picker.Node.Find<Dropdown>()!.Value = 4;
        });
        Touch("OK");
        Assert.Equal((from, to), (station.fromDateTime, station.toDateTime));
    }

    [Fact]
    public void The_first_story_of_a_place_to_read_belongs_to_it_from_the_first_letter()
    {
        LeaveTestRunner();
        var station = Station("104");
        (station.isARStation, station.noARTextTerm) = (false, "");
        Open("104");
        InFrame(() => Editor.Node.Find<RichTextField>()!.Text = "I");
        // The station started without a term, so the first letter has to create one and enter it
        // in the record; otherwise the text would be stored where the place can't find it.
        Assert.Equal("I", RecordTerms.TextOf(station.noARTextTerm));
    }

    [Fact]
    public void A_story_that_ends_after_its_tour_has_gone_changes_no_other()
    {
        LeaveTestRunner();
        (Station("104").isARStation, Station("104").noARTextTerm) = (false, "");
        Open("104");
        InFrame(() => Editor.Node.Find<RichTextField>()!.Text = "I");
        // Makes sure that the letter was registered as a change, without which the last check
        // would prove nothing.
        Assert.True(Database.dataChanged);
        Await(Database.LoadJsonFile(Global.databaseAsset, ignorePersistentFile: true));
        // Makes the open editor finish after its station has been replaced by the loaded ones. A
        // late write would mark the fresh data as changed.
        InFrame(() => Global.timebaseManager.MakeWay());
        Host.Run(1);
        Assert.False(Database.dataChanged);
    }

    [Fact]
    public void A_name_in_one_language_is_better_than_none_in_another()
    {
        LeaveTestRunner();
        var station = Station("104");
        // Stored under the language that is current at this moment, before the switch to German,
        // so German has no text for this term yet.
        station.titleTerm = RecordTerms.SetText("station104.other", "The lantern");
        Localisation.CurrentLanguage = "de";
        Assert.Equal("The lantern", station.GetTitle());
        // The same term now gets a German text, which takes precedence over the one borrowed from
        // the other language.
        RecordTerms.SetText(station.titleTerm, "Die Laterne");
        Assert.Equal("Die Laterne", station.GetTitle());
    }

    [Fact]
    public void The_calendar_opens_at_the_day_that_is_set_and_else_today()
    {
        Station("104").fromDateTime = "2027/05/14";
        Open("104");
        // The second field is the one with the day set above; the third has none and therefore
        // opens at today.
        InFrame(() => Editor.Node.FindAll<TimebaseItemField>()[1].onSelect!());
        Assert.Equal(new(2027, 5, 14), Shown());
        Touch("Cancel");
        InFrame(() => Editor.Node.FindAll<TimebaseItemField>()[2].onSelect!());
        Assert.Equal(DateOnly.FromDateTime(Clock.Now), Shown());

        // Without a valid day this gives 1 January of the year 1, which neither comparison
        // accepts.
        static DateOnly Shown() => Global.genericPopup.Node.Find<DatePicker>()!.TryGet(out var day) ? day : default;
    }

    [Fact]
    public void A_deleted_place_takes_only_its_own_scenes_along()
    {
        var (gone, other) = (Station("101"), Station("102"));
        var shared = gone.scenes[0];
        var own = gone.scenes[1];
        // The first scene now stands in two places and must survive; the second belongs to the
        // deleted place alone.
        other.scenes.Add(shared);
        Open("101");
        Touch("Editor.Place.Delete");
        Touch("Yes");
        Host.Run(1);
        Assert.DoesNotContain(gone, Database.stations);
        Assert.Null(Page.openedListItemDetailView);
        Assert.Contains(shared, Database.scenes);
        Assert.DoesNotContain(own, Database.scenes);
        // The guide must not go on pointing to a place that no longer exists.
        Assert.NotEqual(gone, Global.contentManager.currentStation);
        Assert.True(Database.dataDeleted);
    }

    /// <summary>Escape leaves it where it was; its scenes go along unless somebody has typed in where they are.</summary>
    [Fact]
    public void A_place_is_moved_on_the_map()
    {
        var station = Station("104");
        // The position is copied as numbers, because the station record itself changes later in
        // the test.
        var (was, scene, typed) = ((station.latitude, station.longitude), station.scenes[0], station.scenes[1]);
        // Marks the second scene as placed by hand, which is what should keep it from moving
        // along.
        typed.locationWasSetManually = true;
        var (sceneWas, typedWas) = (scene.latitude, typed.latitude);
        Open("104");
        // Giving up comes first, since both rounds are measured from the same starting point and
        // the second one really moves the place.
        foreach (bool takes in (bool[])[false, true])
        {
            Touch("Editor.Place.Where");
            Host.Run(1);
            Assert.NotEqual(TimebaseManager.PlacementMode.None, Global.timebaseManager.placementMode);
            // Puts the middle of the map 0.001 degrees further north. The place goes to the
            // middle, so it moves by just that when the author confirms.
            InFrame(() => Global.mapRenderer.SetView(MapPoint.At(was.latitude + 0.001, was.longitude), 17));
            if (takes) Touch("Editor.Placing.Here");
            else
            {
                InputFeed.KeyDown(Key.Escape);
                Host.Run(0.1);
                InputFeed.KeyUp(Key.Escape);
            }
            Host.Run(1);
            Assert.Equal(TimebaseManager.PlacementMode.None, Global.timebaseManager.placementMode);
            Assert.True(Global.timebaseManager.isVisible);
            // Compared to seven decimals, because the way through map coordinates and back may
            // round. The untouched scene below is compared exactly.
            Assert.Equal(was.latitude + (takes ? 0.001 : 0), station.latitude, 7);
        }
        // The scene moves by the same distance as its place and isn't set onto it.
        Assert.Equal(sceneWas + 0.001, scene.latitude, 7);
        Assert.Equal(typedWas, typed.latitude);
    }

    [Fact]
    public void Cards_are_put_where_another_one_stands_and_thrown_away()
    {
        var station = Station("101");
        Open("101");
        var (first, second, third) = (station.scenes[0], station.scenes[1], station.scenes[2]);
        Card(0).PopOut();
        Host.Run(0.5);
        Assert.True(Page.isPoppedOut);
        Card(1).PopOut();
        // Only one card can be popped out; taking the second puts the first back, while the page
        // remains in that state.
        Assert.False(Card(0).isPoppedOut);
        Assert.True(Page.isPoppedOut);
        Card(1).PopIn();
        Card(0).PopOut();
        Tap(Card(2), 0.1);
        // A short tap on another card puts the popped one in its place: from first, second, third
        // the first goes to the end and the others move up.
        Assert.Equal([second, third, first], station.scenes.Take(3));
        Assert.False(Page.isPoppedOut);

        // Holding for 1.2 seconds pops a card out, where the tap of 0.1 seconds above chose a
        // target. Card(0) is the second scene by now.
        Tap(Card(0), 1.2);
        Assert.True(Card(0).isPoppedOut);
        Touch("Button.Remove");
        Assert.DoesNotContain(second, Database.scenes);
        Assert.Equal([third, first], station.scenes.Take(2));

        // Looked up on every call, since a number means the present order and not a particular
        // scene.
        static TimebaseContentInfo Card(int place) => Editor.Node.FindAll<TimebaseContentInfo>()[place];

        static void Tap(TimebaseContentInfo card, double seconds)
        {
            // The wait before pressing lets earlier movements settle, as the screen point is taken
            // from where the card is then.
            Host.Run(0.5);
            InputFeed.Press(0, Pointer.ScreenPoint(card.Node));
            Host.Run(seconds);
            InputFeed.Release(0);
            Host.Run(0.5);
        }
    }
}
