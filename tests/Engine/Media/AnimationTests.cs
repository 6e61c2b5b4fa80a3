/*
 * Checks how clips, state controllers, tweens and paths move a small tree of nodes as time passes.
 * The constructor builds Robot, Body and Arm, and xunit makes a new instance for each test, so no
 * test sees another's movement. A test adds a player or animator to root or arm, starts it, lets
 * Host.Run pass some seconds and then reads the arm's place, turn or state. Values are compared
 * loosely while a motion is under way and exactly where it has come to rest.
 */
using System.Numerics;

namespace Lumavo.Engine.Tests;

public sealed class AnimationTests : HostTest
{
    private readonly Node root, arm;

    public AnimationTests()
    {
        root = new Node("Robot");
        arm = root.Child("Body").Child("Arm");
    }

    /// <summary>Moves the arm along x from one value to another in a second.</summary>
    private static AnimationClip Move(string name, float from, float to)
    {
        var clip = new AnimationClip { Name = name, Length = 1 };
        // The path leaves out Robot: it is looked up below the node that has the player, so it
        // must match the names given in the constructor.
        clip.Tracks.Add(new AnimationTrack("Body/Arm", TrackKind.Position, [0, 1], [new(from, 0, 0, 0), new(to, 0, 0, 0)]));
        // The same values as a named curve, which is read back through CurveValue.
        clip.Tracks.Add(new AnimationTrack("", TrackKind.Curve, [0, 1], [new(from), new(to)]) { CurveName = "reach" });
        return clip;
    }

    [Fact]
    public void A_clip_moves_nodes_below_and_stops_at_its_end()
    {
        var player = root.Add(new AnimationPlayer { Clips = { Move("Out", 0, 2), Move("In", 2, 0) } });
        player.Play("Out");
        Host.Run(0.5);
        Assert.Equal(1, arm.LocalPosition.X, 0.05f);
        // Now 1.1 seconds have passed in a clip of one second, so it has stopped and rests on its
        // last key, 2.
        Host.Run(0.6);
        Assert.Equal((false, 2), (player.IsPlaying, arm.LocalPosition.X));

        (player.Loops, player.Speed) = (true, 2);
        player.Play("In");
        // At double speed 0.76 seconds are 1.52 in the clip; the loop leaves 0.52, about halfway
        // from 2 to 0.
        Host.Run(0.76);
        Assert.Equal((true, 1), (player.IsPlaying, MathF.Round(arm.LocalPosition.X)));
    }

    [Fact]
    public void Parameters_lead_from_state_to_state()
    {
        // Opening leads on by its end alone, while the star stands for any state: its reversed
        // condition leads to Closed once open is false.
        var animator = root.Add(new Animator
        {
            Controller = new AnimationController(
                [new("Closed", Move("Closed", 0, 0), Loops: true), new("Opening", Move("Opening", 0, 4)), new("Open", Move("Open", 4, 4), Loops: true)],
                [new("Closed", "Opening", "open"), new("Opening", "Open", AtEnd: true), new("*", "Closed", "open") { IsReversed = true }]),
        });
        Host.Run(0.3);
        Assert.Equal("Closed", animator.State);

        animator.Set("open", true);
        Host.Run(0.5);
        Assert.Equal("Opening", animator.State);
        Assert.InRange(animator.CurveValue("reach"), 1, 3);
        // At 1.3 seconds Opening has run through its one second, so AtEnd has led on to Open.
        Host.Run(0.8);
        Assert.Equal(("Open", 4), (animator.State, arm.LocalPosition.X));

        animator.Set("open", false);
        Host.Run(0.05);
        Assert.Equal("Closed", animator.State);
        // The state changes first and the pose follows: the arm is still on its way from 4 to 0.
        Assert.InRange(arm.LocalPosition.X, 0.5f, 3.9f);
        Host.Run(0.3);
        Assert.Equal(0, arm.LocalPosition.X);
    }

    [Fact]
    public void A_disabled_animator_begins_anew_unless_it_keeps_its_state()
    {
        // Without transitions only Play leads to B; A stands first and is where a new beginning
        // leads.
        var controller = new AnimationController([new("A", Move("A", 0, 1)), new("B", Move("B", 1, 2))], []);
        var animator = root.Add(new Animator { Controller = controller });
        foreach (var keeps in new[] { true, false })
        {
            animator.KeepsStateWhileDisabled = keeps;
            animator.Play("B");
            root.Active = false;
            root.Active = true;
            Assert.Equal(keeps ? "B" : "A", animator.State);
        }
    }

    [Fact]
    public void Steps_hold_and_turns_take_the_short_way()
    {
        // A stepped track keeps 0 until the very time of the next key, and keeps the last value
        // after it.
        var steps = new AnimationTrack("", TrackKind.Curve, [0, 1], [Vector4.Zero, Vector4.One]) { Stepped = true };
        Assert.Equal((0, 1, 1), (steps.At(0.9f).X, steps.At(1).X, steps.At(5).X));

        // From 350 to 20 degrees is 30 the short way, so halfway lies at 350 + 15 = 365, that is
        // 5; the long way would give 185.
        var turn = new AnimationTrack("", TrackKind.Rotation, [0, 1], [Angles.ToRotation(0, 350, 0).AsVector4(), Angles.ToRotation(0, 20, 0).AsVector4()]);
        Assert.Equal(5, Angles.From(turn.At(0.5f).AsQuaternion()).Y, 0.01f);
    }

    [Fact]
    public void Steps_follow_one_another_run_back_and_tell_when_each_is_through()
    {
        // The first two steps share the first second, the third waits for another and ends at 3.
        // The relative turn is not shortened: half of 270 is 135, where the short way would give
        // -45.
        var player = arm.Add(new TweenPlayer
        {
            Steps =
            {
                new() { To = new(2, 0, 0), Ease = Ease.Linear },
                new() { Value = TweenedValue.Rotation, To = new(0, 270, 0), Relative = true, Ease = Ease.Linear, Together = true },
                new() { To = new(0, 4, 0), Relative = true, Delay = 1, Ease = Ease.Linear },
            },
        });
        var heard = new List<string>();
        player.StepCompleted.Add(step => heard.Add(step.ToString()));
        player.Completed.Add(() => heard.Add("all"));
        player.Play();
        Host.Run(0.5);
        Assert.Equal((1f, 135f), (arm.LocalPosition.X, Angles.From(arm.LocalRotation).Y),
            (a, b) => MathF.Abs(a.Item1 - b.Item1) < 0.05f && MathF.Abs(a.Item2 - b.Item2) < 5);
        Host.Run(1.2);
        Assert.Equal((new(2, 0, 0), "0 1"), (arm.LocalPosition, string.Join(' ', heard)));
        Host.Run(1.4);
        Assert.Equal((new(2, 4, 0), "0 1 2 all"), (arm.LocalPosition, string.Join(' ', heard)));
        // Running back tells again that all is through, but not the single steps.
        player.PlayBackwards();
        Host.Run(3.1);
        Assert.Equal((Vector3.Zero, Quaternion.Identity, "0 1 2 all all"), (arm.LocalPosition, arm.LocalRotation, string.Join(' ', heard)));
    }

    [Fact]
    public void A_path_is_walked_evenly_through_its_points()
    {
        // The way begins at the arm's own place, zero, so it is about 1 + 3 units in 4 seconds.
        // That makes strides of about 0.1, and one of the places must fall close to the corner.
        var player = arm.Add(new PathPlayer { Points = [new(1, 0, 0), new(1, 0, 3)], Seconds = 4, LooksAhead = true });
        player.Restart();
        var places = new List<Vector3>();
        for (int i = 0; i < 40; i++)
        {
            Host.Run(0.1);
            places.Add(arm.LocalPosition);
        }
        var strides = places.Zip(places.Skip(1), Vector3.Distance).ToArray();
        Assert.InRange(strides.Min() / strides.Max(), 0.8f, 1);
        Assert.Contains(places, place => Vector3.Distance(place, new(1, 0, 0)) < 0.08f);
        Host.Run(0.2);
        Assert.Equal((new(1, 0, 3), false), (arm.LocalPosition, player.IsPlaying));
        Assert.True(Vector3.Transform(Vector3.UnitZ, arm.LocalRotation).Z > 0.9f);
    }

    [Fact]
    public void Without_steps_points_or_time_nothing_breaks()
    {
        // An empty loop has no length to go round in, and Host.Run must still return. The last
        // player has a negative time and ends on its only point, which the final check looks for.
        MotionPlayer[] players =
            [new TweenPlayer { Loops = true }, new PathPlayer { Loops = true }, new PathPlayer { Seconds = -1, Points = [new(0, 1, 0)] }];
        foreach (var player in players)
        {
            arm.Add(player).Play();
            Host.Run(0.1);
        }
        Assert.Equal(new(0, 1, 0), arm.LocalPosition);
    }
}
