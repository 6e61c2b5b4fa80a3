/*
 * Tests a station that is placed by its position on Earth, with Sky standing in for the service
 * that knows it. A test sets the accuracy of the reading through Sky.Show, switches on station 108
 * and finds the floor through Look, then lets time pass and checks calibration, the stored anchor,
 * the popup or the card. Sky answers with a fixed pose at the height it is given, so expected
 * positions can be written down as numbers.
 */
using System.Numerics;

namespace Lumavo.Tests.AR;

/// <summary>A place that is found by satellites.</summary>
public sealed class EarthTests : ArTest
{
    private readonly Sky sky = new();

    /// <summary>
    /// The setter writes to the current BlindPhone, which the base constructor has put in place by
    /// now.
    /// </summary>
    public EarthTests() => Services = sky;

    [Fact]
    public void The_content_stands_on_the_floor_where_its_place_is_once_that_is_known_well_enough()
    {
        Look(metres: 8, degrees: 25);
        Host.Run(10);
        Assert.Equal((true, false), (IsLocating, Calibration.IsCalibrated()));
        sky.Show(0.9, 1.9);
        Assert.True(Host.RunUntil(Calibration.IsCalibrated, 3));
        // X and Z come from Sky's fixed answer; -1.4 is the height of the plane seen in FindFloor,
        // handed to FindOnEarth and back.
        Assert.Equal(new Vector3(4, -1.4f, 6), Global.objectsOrigin.Position);
        Assert.Equal(40, Angles.From(Global.objectsOrigin.Rotation).Y, 0.1f);
        Host.Run(1);
        Assert.False(IsLocating);
    }

    [Fact]
    public void Without_a_stored_position_the_place_is_where_its_author_stands()
    {
        Look(2, 3, station => station.anchorPose = new());
        // An accuracy of 2 m and 3 degrees is not taken within 9 s but is within the 12 s after
        // that, whereas 0.9 m is taken within 3 s.
        Assert.False(Host.RunUntil(Calibration.IsCalibrated, 9), "Two metres are enough only after a while.");
        Assert.True(Host.RunUntil(Calibration.IsCalibrated, 12));
        var kept = Global.contentManager.currentStation!.anchorPose;
        Assert.Equal((true, 54.6, 10.9, 77d), (kept.isValid, kept.latitude, kept.longitude, kept.heading));
    }

    [Theory]
    [InlineData(0), InlineData(1)]
    public void A_place_without_a_stored_rotation_stands_as_its_heading_says(float w)
    {
        Look(0.6, 1.5, station => station.anchorPose = new() { isValid = true, latitude = 54.6, longitude = 10.9, heading = 130, eunRotation = new(0, 0, 0, w) });
        Assert.True(Host.RunUntil(Calibration.IsCalibrated, 12));
        Assert.Equal(50, Angles.From(sky.Wanted).Y, 0.1f);
    }

    [Theory]
    [InlineData(ArEarthState.Enabled, 28), InlineData(ArEarthState.NotAuthorised, 2), InlineData(ArEarthState.NotReady, 2)]
    public void Who_is_not_found_hears_of_it_and_can_look_again(ArEarthState state, double least)
    {
        sky.State = state;
        Look(3, 1);
        Host.Run(least - 1);
        Assert.False(Global.genericPopup.currentlyActive);
        Assert.True(Host.RunUntil(() => Global.genericPopup.currentlyActive, 8));
        Assert.Equal((false, false), (Calibration.IsCalibrating(), Calibration.IsCalibrated()));

        // Sky has to be good before the click, as the popup's first button starts the new attempt.
        sky.State = ArEarthState.Enabled;
        sky.Show(0.6, 1.5);
        Pointer.Click(Global.genericPopup.Node.FindAll<Button>().First().Node);
        Assert.True(Host.RunUntil(Calibration.IsCalibrated, 12), "The second attempt finds nothing.");
    }

    [Theory, InlineData(1), InlineData(2.5f)]
    public void A_measure_s_number_stands_beside_its_name(float letters)
    {
        TakeUp(DeviceProfile.Phone);
        BeginBlind();
        // BeginBlind has made a new BlindPhone without a place service, so the one set in the
        // constructor is gone.
        Services = sky;
        Device.FontScale = letters;
        Look(metres: 8, degrees: 25);
        Host.Run(1);
        foreach (string name in (string[])["Locating.Place", "Locating.Direction"])
        {
            var texts = Scenes.Find<LocatingCard>()!.Node.FindNode(name)!.FindAll<TextGraphic>();
            // One text is the name, the other its number; neither may be wider than its box, give
            // or take one unit, nor may their areas overlap.
            Assert.Equal(2, texts.Count);
            foreach (var text in texts) Assert.True(text.Measure(text.Text).X <= text.Node.Rect.Width + 1, $"{text.Text} is cut off");
            Assert.False(UIPushAway.AreaOf(texts[0].Node.Rect).Overlaps(UIPushAway.AreaOf(texts[1].Node.Rect)));
        }
    }

    private static bool IsLocating => Scenes.Find<LocatingCard>() is { isVisible: true };

    /// <summary>Up to the moment at which the place is looked for.</summary>
    private void Look(double metres, double degrees, Action<StationRecord>? change = null)
    {
        // The reading is set first, so that the guide meets the wanted accuracy from its first
        // look.
        sky.Show(metres, degrees);
        SwitchOn("108", change);
        FindFloor();
    }

    private sealed class Sky : IArPlaceService
    {
        private double metres, degrees;

        public ArEarthState State { get; set; }

        /// <summary>How the latest anchor shall stand.</summary>
        public Quaternion Wanted { get; private set; }

        /// <summary>
        /// Built anew at each call, so a change of State or Show counts from the next reading on.
        /// The position itself stays the same.
        /// </summary>
        public ArEarthReading Earth => new(State, new(54.6, 10.9, 2, 77, Angles.ToRotation(0, 77, 0)) { HorizontalAccuracy = metres, YawAccuracy = degrees });

        public void Show(double metres, double degrees) => (this.metres, this.degrees) = (metres, degrees);

        public Task<ArKeptSpot> Keep(Pose spot, int days, CancellationToken token) => throw new NotSupportedException();

        public Task<ArKeptSpot> Find(string id, CancellationToken token) => throw new NotSupportedException();

        /// <summary>
        /// Notes the rotation asked for and answers at once with a finished task; latitude and
        /// longitude don't change the answer.
        /// </summary>
        public Task<Pose?> FindOnEarth(double latitude, double longitude, float height, Quaternion rotation, CancellationToken token)
        {
            Wanted = rotation;
            return Task.FromResult<Pose?>(new Pose(new(4, height, 6), Angles.ToRotation(10, 40, 0)));
        }
    }
}
