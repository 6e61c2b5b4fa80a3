/*
 * Checks the life of nodes and components callback by callback, and the geometry of nodes and
 * rectangles. A Witness writes each of its callbacks into the diary of the test; the tests act on
 * nodes, move time on with Host.Step and compare the diary as one text. Reading Diary also empties
 * it, so a comparison covers only what has happened since the last reading. The hooks of a Witness
 * let a test step in from inside a callback, and Pair builds the small tree that several tests use
 * for this.
 */
using System.Numerics;

namespace Lumavo.Engine.Tests.Core;

public sealed class NodeTests : HostTest
{
    /// <summary>Writes down its callbacks.</summary>
    private sealed class Witness(List<string> diary, string name) : Component
    {
        /// <summary>
        /// Hooks run after the entry is written, so a callback that throws or destroys something
        /// still shows in the diary.
        /// </summary>
        public Action? WhenCreated, WhenUpdated, WhenDisabled, WhenDestroyed;

        protected override void OnCreated() { diary.Add(name + " created"); WhenCreated?.Invoke(); }
        protected override void OnEnabled() => diary.Add(name + " enabled");
        protected override void OnStarted() => diary.Add(name + " started");
        protected override void OnUpdate() { diary.Add(name + " update"); WhenUpdated?.Invoke(); }
        protected override void OnLateUpdate() => diary.Add(name + " late");
        protected override void OnDisabled() { diary.Add(name + " disabled"); WhenDisabled?.Invoke(); }
        protected override void OnDestroyed() { diary.Add(name + " destroyed"); WhenDestroyed?.Invoke(); }
    }

    private readonly List<string> diary = [];

    /// <summary>
    /// Reading has a side effect: the list is cleared. Tests write "_ = Diary" to drop the entries
    /// of their preparation.
    /// </summary>
    private string Diary
    {
        get
        {
            var text = string.Join(", ", diary);
            diary.Clear();
            return text;
        }
    }

    /// <summary>
    /// Builds a root with "a" and a child with "b", both inactive, so that a test can set hooks
    /// before OnCreated runs. The two witnesses are assigned inside the template's builder, which
    /// has to have run by the time Create returns.
    /// </summary>
    private Node Pair(out Witness outer, out Witness inner)
    {
        Witness? a = null, b = null;
        var root = Template.Of("Pair", node =>
        {
            a = node.Add(new Witness(diary, "a"));
            b = node.Child("Inner").Add(new Witness(diary, "b"));
        }).Create(active: false);
        (outer, inner) = (a!, b!);
        return root;
    }

    [Fact]
    public void Many_components_may_go_while_others_stay()
    {
        var nodes = Enumerable.Range(0, 80).Select(_ => new Node("One of many")).ToList();
        foreach (var node in nodes) node.Add(new Witness(diary, "x"));
        Host.Step(0.01);
        foreach (var node in nodes.Skip(2)) node.DestroyNow();
        // This frame lets the list settle after 78 of 80 have left; its entries are thrown away
        // and only the next frame is compared.
        Host.Step(0.01);
        diary.Clear();
        Host.Step(0.01);
        Assert.Equal("x update, x update, x late, x late", Diary);
    }

    [Fact]
    public void A_batch_creates_all_then_enables_all_then_starts_before_the_first_update()
    {
        var root = Pair(out _, out _);
        // On an inactive node not even OnCreated has run.
        Assert.Equal("", Diary);

        root.Active = true;
        Assert.Equal("a created, b created, a enabled, b enabled", Diary);

        Host.Step(0.1);
        // The pair of updates is cut out of the text, which leaves the starts and the late updates
        // to compare.
        Assert.Equal("a started, b started, a late, b late", Diary.Replace("a update, b update, ", ""));

        root.Active = false;
        Assert.Equal("a disabled, b disabled", Diary);

        root.DestroyNow();
        Assert.Equal("a destroyed, b destroyed", Diary);
        Assert.False(root.Exists());
    }

    [Fact]
    public void What_is_enabled_during_updates_gets_its_late_update_now_and_its_update_next_frame()
    {
        var first = new Node("First").Add(new Witness(diary, "a"));
        Host.Step(0.1);
        first.WhenUpdated = () =>
        {
            // The hook removes itself first, or each later frame would add another node.
            first.WhenUpdated = null;
            new Node("Second").Add(new Witness(diary, "b"));
        };
        _ = Diary;
        Host.Step(0.1);
        // "b" comes too late for this frame's updates but is created, enabled and started in time
        // for its late updates.
        Assert.Equal("a update, b created, b enabled, b started, a late, b late", Diary);
        Host.Step(0.1);
        Assert.Equal("a update, b update, a late, b late", Diary);
    }

    [Fact]
    public void A_disabled_component_is_created_but_not_enabled()
    {
        var node = new Node("N") { Active = false };
        var witness = new Witness(diary, "a") { Enabled = false };
        node.Add(witness);
        // Activating the node creates the component, but its own Enabled still holds back
        // OnEnabled until it is set.
        node.Active = true;
        Assert.Equal("a created", Diary);
        witness.Enabled = true;
        Assert.Equal("a enabled", Diary);
    }

    [Fact]
    public void A_callback_may_end_its_own_batch()
    {
        var root = Pair(out var outer, out _);
        // Switching the root off during the first creation ends the batch: "b" is not created and
        // nothing is enabled.
        outer.WhenCreated = () => root.Active = false;
        root.Active = true;
        Assert.Equal("a created", Diary);
    }

    [Fact]
    public void A_failing_callback_ends_alone()
    {
        var root = Pair(out var outer, out _);
        // The exception must not come out of the Active setter. It lands among the errors, and "a"
        // is even enabled afterwards like "b".
        outer.WhenCreated = () => throw new InvalidOperationException("broken");
        root.Active = true;
        Assert.Equal("a created, b created, a enabled, b enabled", Diary);
        Assert.Contains("broken", TakeErrors());
    }

    [Fact]
    public void Destroy_acts_late_in_the_frame()
    {
        var node = new Node("N");
        var witness = node.Add(new Witness(diary, "a"));
        // Taken before the end, because the test needs the token after the component is gone.
        var alive = witness.Alive;
        node.Destroy();
        // Destroy only marks the node. It lives through a whole frame, with start, update and late
        // update, before it is disabled and destroyed.
        Assert.True(node.Exists());
        Host.Step(0.1);
        Assert.Equal("a created, a enabled, a started, a update, a late, a disabled, a destroyed", Diary);
        Assert.True(alive.IsCancellationRequested);
        // Setting the position of a destroyed node must not throw.
        node.LocalPosition = Vector3.One;
        Assert.Null(node.OrNull()?.Name);
    }

    [Fact]
    public void What_is_being_destroyed_cannot_be_destroyed_once_more_or_come_back()
    {
        var root = Pair(out var outer, out var inner);
        root.Active = true;
        _ = Diary;
        // While the root is being destroyed, the hooks try to destroy each part again and to
        // switch the root off and on. Each callback may still come only once, and in the usual
        // order.
        outer.WhenDisabled = () =>
        {
            inner.DestroyNow();
            (root.Active, root.Active) = (false, true);
        };
        outer.WhenDestroyed = root.DestroyNow;
        inner.WhenDestroyed = outer.DestroyNow;
        root.DestroyNow();
        Assert.Equal("a disabled, b disabled, a destroyed, b destroyed", Diary);

        var alone = new Node("N").Add(new Witness(diary, "c"));
        // DestroyNow is called on the component alone; its node goes too because this hook
        // destroys it from within.
        alone.WhenDestroyed = alone.Node.DestroyNow;
        _ = Diary;
        alone.DestroyNow();
        Assert.Equal("c disabled, c destroyed", Diary);
        Assert.False(alone.Node.Exists());
    }

    [Fact]
    public void A_node_switched_on_again_while_it_is_switched_off_is_wholly_alive()
    {
        var root = Pair(out var outer, out _);
        root.Active = true;
        Host.Step(0.1);
        // Switching off reaches "a" first, and its hook switches the root on again at once. "a"
        // has left and come back, so it now runs after "b", which kept its place.
        outer.WhenDisabled = () => root.Active = true;
        root.Active = false;
        _ = Diary;
        Host.Step(0.1);
        Assert.Equal("b update, a update, b late, a late", Diary);
    }

    [Fact]
    public void A_new_child_lies_on_the_default_layer()
    {
        // The layer is not inherited: the parent has 4, the child 0.
        var parent = new Node("P") { Layer = 4 };
        Assert.Equal(0, parent.Child("C").Layer);
    }

    [Fact]
    public void World_pose_follows_parents_and_survives_a_move_that_keeps_it()
    {
        // A yaw of 90 turns the child's forward offset from Z to X, and the scale of 2 doubles it:
        // (1, 2, 3) + (2, 0, 0) = (3, 2, 3).
        var parent = new Node("P") { LocalPosition = new(1, 2, 3), LocalRotation = Angles.ToRotation(0, 90, 0), LocalScale = new(2) };
        var child = parent.Child("C");
        child.LocalPosition = new(0, 0, 1);
        AssertNear(new(3, 2, 3), child.Position);
        AssertNear(Vector3.UnitX, child.Forward);

        // Without the parent, the child has to carry its scale of 2 itself for the world pose to
        // stay the same.
        child.SetParent(null, keepWorldPose: true);
        AssertNear(new(3, 2, 3), child.Position);
        AssertNear(new(2), child.LocalScale);

        parent.LocalPosition = Vector3.Zero;
        AssertNear(new(3, 2, 3), child.Position);
    }

    /// <summary>
    /// The pitches stay clear of 90 and 270 degrees, where yaw and roll can no longer be told apart
    /// and would not read back as set.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 0), InlineData(30, 200, 350), InlineData(300, 10, 90), InlineData(0, 359, 1)]
    public void Euler_angles_read_back_as_set(float x, float y, float z) =>
        AssertNear(new(x, y, z), Angles.From(Angles.ToRotation(x, y, z)), 0.01f);

    [Fact]
    public void Positive_yaw_turns_right_and_positive_pitch_looks_down()
    {
        var node = new Node("N") { LocalAngles = new(0, 90, 0) };
        AssertNear(Vector3.UnitX, node.Forward);
        node.LocalAngles = new(90, 0, 0);
        AssertNear(-Vector3.UnitY, node.Forward);
        node.LookAt(new(5, 0, 0));
        AssertNear(Vector3.UnitX, node.Forward);
    }

    [Fact]
    public void Rectangles_follow_anchors_pivot_and_offsets()
    {
        var parent = new Node("P");
        parent.Rect.SetSize(new Vector2(400, 200));
        var rect = parent.Child("C").Rect;
        // The order is left, right, top, bottom. In a parent of 400 by 200 this leaves 400 - 10 -
        // 20 = 370 by 200 - 30 - 40 = 130.
        rect.Fill(10, 20, 30, 40);
        Assert.Equal(new Vector2(370, 130), rect.Size);
        Assert.Equal((10f, 20f, 30f, 40f), (rect.Left, rect.Right, rect.Top, rect.Bottom));
        // Only the left edge moves; the right one stays at 20, so the width becomes 400 - 50 - 20
        // = 330.
        rect.Left = 50;
        Assert.Equal(new Vector2(330, 130), rect.Size);
        Assert.Equal(20, rect.Right);
        // Corner 0 is the lower left. The parent is centred on the origin, so x is -200 + 50 =
        // -150 and y is -100 + 40 = -60.
        Assert.Equal(new Vector3(-150, -60, 0), rect.WorldCorners[0]);
        // The child stretches with its parent and keeps its offsets: 500 - 50 - 20 = 430.
        parent.Rect.SetSize(Axis.Horizontal, 500);
        Assert.Equal(430, rect.Width);
    }

    [Fact]
    public void Frames_go_on_when_most_of_a_crowd_has_left()
    {
        var crowd = Enumerable.Range(0, 100).Select(i => new Node("N").Add(new Witness(diary, $"{i}"))).ToArray();
        Host.Step(0.1);
        // Here whole nodes go, and the numbers as names show that the last two keep their order.
        foreach (var one in crowd.Take(98)) one.Node.DestroyNow();
        Host.Step(0.1);
        diary.Clear();
        Host.Step(0.1);
        Assert.Equal("98 update, 99 update, 98 late, 99 late", Diary);
    }

    /// <summary>
    /// The comparison is false for NaN, so a broken vector fails too.
    /// </summary>
    private static void AssertNear(Vector3 expected, Vector3 actual, float tolerance = 1e-4f) =>
        Assert.True(Vector3.Distance(expected, actual) < tolerance, $"expected {expected}, was {actual}");

    [Fact]
    public void Many_components_may_leave_at_once_while_others_go_on()
    {
        var crowd = new Node("Crowd");
        for (int i = 0; i < 100; i++) crowd.Child("Member").Add(new Witness(diary, "member"));
        // Added after the crowd, so it stands behind the hundred that leave together when their
        // parent is switched off. They are disabled here, not destroyed.
        new Node("Last").Add(new Witness(diary, "last"));
        Host.Step(0.02);
        crowd.Active = false;
        Host.Step(0.02);
        diary.Clear();
        Host.Step(0.02);
        Assert.Equal("last update, last late", Diary);
    }
}
