/*
 * Checks how a visitor is led to a target: by a path, by a distance sign that is also spoken, and
 * by an arrow at the edge of the screen. The constructor sets a shared start, with AR on, the tour
 * begun and the camera 1.4 high. Tests place bare nodes with Spot, hand them to the spline manager
 * or the arrow, then move the camera and let time pass with Host.Run. What happened is read from
 * the managers or from the names that arrival callbacks add to `reached`.
 */
using System.Numerics;

namespace Lumavo.Tests.Scene;

public class GuidingTests : SceneTest
{
    private readonly Node camera;
    /// <summary>
    /// xUnit makes a new instance for each test, so the list starts empty; its order is the order
    /// of arrival.
    /// </summary>
    private readonly List<string> reached = [];

    public GuidingTests()
    {
        Global.arCalibrationManager.IsAREnabled = true;
        camera = Global.arSetupManager!.arCamera.Node;
        camera.Position = new(0, 1.4f, 0);
        Global.guideModeController.isTourStarted = true;
        Choose("101", "001");
    }

    private static CanvasGroup Arrow => Global.directionIndicator.Node.Get<CanvasGroup>()!;

    private static GuidingSplineManager Way => Global.guidingSplineManager;

    [Fact]
    public void The_path_appears_and_its_end_is_reached_once_whatever_the_height()
    {
        Way.SetTarget(Spot("hall", 6), 1, () => reached.Add("hall"));
        Host.Run(5);
        Assert.True(Way.IsVisible());
        Assert.Empty(reached);
        // Across the floor the target is √(0.5² + 0.5²) ≈ 0.71 away, but about 4.1 once height
        // counts, so arrival has to be judged without the height.
        camera.Position = new(0.5f, 4, 5.5f);
        Host.Run(3);
        Assert.Equal(["hall"], reached);
        Assert.Null(Way.GetTarget());
        Assert.False(Way.IsVisible());
    }

    /// <summary>An arrow would lead them away from the others.</summary>
    [Fact]
    public void Guests_who_have_found_the_board_read_that_they_wait_until_the_tour_begins()
    {
        const string waiting = "You found it. Your guide starts in a moment.";
        UserManager.CurrentPersona = new Guest();
        Global.guideModeController.isTourStarted = false;
        // Turned round, the guest has the target behind, which brings up the arrow as soon as the
        // tour begins; until then its alpha must stay 0.
        camera.Rotation = Angles.ToRotation(0, 180, 0);
        Way.SetTarget(Spot("hall", 6), 1, null);
        Global.stationVisit.WayBegun();
        Host.Run(4);
        Assert.Equal((true, 0f), (Reads(waiting), Arrow.Alpha));
        Global.guideModeController.isTourStarted = true;
        Host.Run(4);
        Assert.Equal((false, 1f), (Reads(waiting), Arrow.Alpha));

        static bool Reads(string text) => Engine.Scenes.FindAll<TextGraphic>().Any(label => label.Text == text && label.Node.ActiveInTree);
    }

    [Fact]
    public void While_a_group_gathers_no_path_is_seen_and_it_grows_when_the_tour_begins()
    {
        Global.guideModeController.isTourStarted = false;
        Way.SetTarget(Spot("hall", 6), 1, null);
        // Five seconds are enough for a visible path in the first test, so what hides it here is
        // the tour that has not begun.
        Host.Run(5);
        Assert.False(Way.GetNodeParent().ActiveInTree);
        Global.guideModeController.isTourStarted = true;
        Host.Run(0.1);
        Assert.Equal((true, false), (Way.GetNodeParent().ActiveInTree, Way.IsVisible()));
        Host.Run(2);
        Assert.True(Way.IsVisible());
    }

    [Theory, InlineData(0), InlineData(-180)]
    public void Once_the_floor_is_known_the_reader_is_led_to_the_distance_if_that_is_seen(float turned)
    {
        Global.cameraPermissionDeniedViewController.Hide();
        Way.SetTarget(Spot("hall", 6), 1, null);
        camera.Rotation = Angles.ToRotation(45, turned, 0);
        ScreenReader.IsSystemReaderOn = true;
        Host.Run(3);
        Global.arCalibrationManager.EnablePlaneDetectionTemporarily(5);
        Host.Run(4.9);
        var sign = Way.GetDistanceIndicatorTransform();
        // Assert.False fails on null too, so something outside the sign must hold the focus here,
        // 0.1 s before the five seconds of detection end. At 5.1 s the focus may be in the sign
        // only if the camera faces it.
        Assert.False(ScreenReader.Focused?.Node.IsInside(sign));
        Host.Run(0.2);
        Assert.Equal(turned == 0, ScreenReader.Focused?.Node.IsInside(sign));
    }

    /// <summary>No hand is quite still.</summary>
    [Fact]
    public void Whoever_rests_half_way_between_two_metres_hears_a_number_once()
    {
        var said = new List<string>();
        Speech.Began += said.Add;
        ScreenReader.IsActive = true;
        Way.SetTarget(Spot("hall", 6.52f), 1, null);
        Host.Run(5);
        // The target lies at 6.52, so steps to -0.04 and 0.04 leave 6.56 and 6.48, which round to
        // 7 and 6. Plain rounding would speak at each step; only the move to 2.4, which leaves
        // 4.12, may bring a new number.
        for (int i = 0; i < 6; i++) StepTo(i % 2 * 0.08f - 0.04f);
        StepTo(2.4f);
        Assert.Equal(["7 metres", "4 metres"], said.Where(text => text.EndsWith(" metres", StringComparison.Ordinal)));

        void StepTo(float ahead)
        {
            camera.Position = new(0, 1.4f, ahead);
            Host.Run(2);
        }
    }

    [Fact]
    public void Only_the_latest_target_counts_also_one_set_on_arrival()
    {
        Way.SetTarget(Spot("first", 3), 1, () => reached.Add("first"));
        Host.Run(3);
        Way.SetTarget(Spot("second", 6), 1, () =>
        {
            reached.Add("second");
            // Set from inside the callback of "second": if the manager cleared its target after
            // the callback returned, "third" would be lost.
            Way.SetTarget(Spot("third", 9), 1, () => reached.Add("third"));
        });
        foreach (float z in new[] { 3f, 6, 9 })
        {
            camera.Position = new(0, 1.4f, z);
            Host.Run(4);
        }
        Assert.Equal(["second", "third"], reached);
    }

    [Fact]
    public void The_path_to_a_near_target_ends_there_and_not_at_the_last_one()
    {
        Way.SetTarget(Spot("hall", 9), 1, null);
        Host.Run(5);
        Way.SetTarget(Spot("door", 3), 1, null);
        Host.Run(5);
        // The last child named "Node…" must lie at 3, so nothing of the longer path to 9 may
        // remain after it.
        Assert.Equal(3, Way.GetNodeParent().Children.Last(child => child.Name.StartsWith("Node", StringComparison.Ordinal)).Position.Z, 0.01f);
    }

    [Fact]
    public void A_target_is_taken_at_once_when_its_path_is_asked_for()
    {
        var spot = Spot("door", 8);
        Way.SetTarget(spot, 1, null);
        // SetTarget alone does not make the target current yet; the forced fade-in takes it over
        // within the same call.
        Assert.Null(Way.GetTarget());
        Way.FadeInSplineFromCameraToTarget(forceFadeIn: true);
        Assert.Same(spot, Way.GetTarget());
        Host.Run(2.1);
        Assert.True(Way.IsVisible());
    }

    [Fact]
    public void Leaving_AR_forgets_the_target()
    {
        Way.SetTarget(Spot("hall", 6), 0, () => reached.Add("hall"));
        Host.Run(1);
        Global.arCalibrationManager.IsAREnabled = false;
        Host.Run(1);
        Global.arCalibrationManager.IsAREnabled = true;
        Host.Run(4);
        Assert.Empty(reached);
    }

    /// <summary>
    /// Edges are fractions of the half screen, measured from its middle. For (-3, -2, -5) the turn
    /// is about 149° left and 19° down; 900 to the left along that line is about 115 down, or 0.38
    /// of 300. For (3, -3, 2) such a line would meet the foot at about 425, yet the corner is
    /// expected.
    /// </summary>
    [Theory]
    [InlineData(10, 0, 1, 1, 0)]
    [InlineData(0, 10, 1, 0, 1)]          // exactly above its middle
    [InlineData(0, -10, 1, 0, -1)]
    [InlineData(-3, -2, -5, -1, -0.38f)]  // behind the visitor, who turns to the left
    [InlineData(3, -3, 2, 1, -1)]         // beside the view, and low: never in the middle of a wide screen's foot
    public void The_arrow_sits_on_the_edge_towards_its_target(float right, float up, float ahead, float edgeX, float edgeY)
    {
        var half = new Vector2(900, 300);
        var place = DirectionIndicator.EdgeTowards(DirectionIndicator.TurnTo(new(right, up, ahead)), sideways: 0.6f, half);
        Assert.Equal(half.X * edgeX, place.X, 1f);
        Assert.Equal(half.Y * edgeY, place.Y, 2f);
    }

    [Theory]
    [InlineData(0, false, false)]     // she stands before the visitor, though her node lies far below the screen
    [InlineData(40, false, true)]
    [InlineData(40, true, false)]     // what belongs to her is being looked at
    public void The_arrow_shows_only_while_its_target_is_out_of_view(float aside, bool hasCompany, bool isShown)
    {
        // The arrow is brought up first, so that a later 0 means it was really put out.
        DirectionIndicator.ShowDirectionIndicator(Spot("behind", -10));
        Host.Run(1);
        Assert.Equal(1, Arrow.Alpha);
        var ship = new Node("ship") { Position = new(aside, -15, 10) };
        var hull = ship.Child("Hull");
        // Lifts the hull from -15 to 1, near the camera's height, so the arrow must go by what is
        // drawn and not by the node. At 40 aside and 10 ahead it is about 76° off the line of
        // sight.
        hull.LocalPosition = new(0, 16, 0);
        hull.Add(new MeshRenderer { Mesh = Mesh.Sphere(2) });
        DirectionIndicator.ShowDirectionIndicator(ship, others: hasCompany ? [new Node("crew") { Position = new(0, 1.4f, 8) }] : null);
        Host.Run(1);
        Assert.Equal(isShown ? 1 : 0, Arrow.Alpha);
    }

    [Fact]
    public void The_arrow_leads_to_the_object_whose_picture_it_shows()
    {
        Place().Active = true;
        AppStatus.Instance!.arState = AppStatus.ARState.sceneVisible;
        Assert.True(Host.RunUntil(() => Global.directionIndicator.GetCurrentTarget() is not null, 10));
        Assert.Equal(Global.contentManager.currentScene!.objects[0].objectID, Global.directionIndicator.GetCurrentTarget()!.Name);
    }

    /// <summary>
    /// Without a parent the position is in world axes, so the askew objects origin has no part in
    /// it.
    /// </summary>
    private static Node Spot(string name, float ahead) => new(name) { Position = new(0, 0, ahead) };
}
