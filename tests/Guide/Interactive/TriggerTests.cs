/*
 * Checks the components that fire when a visitor comes near, looks, walks in or taps, or when time
 * passes. Each test puts one up from JSON, moves the eye, the gaze or a tap, and lets Host.Run
 * pass simulated seconds so that the periodic checks take place. The events write words to a log,
 * and the order and number of words in Heard are what is asserted. Run times are therefore chosen
 * to fit the intervals given in the JSON, and the two have to be changed together.
 */
using System.Globalization;
using System.Numerics;

namespace Lumavo.Tests.Interactive;

public sealed class TriggerTests : InteractiveTest
{
    [Fact]
    public void Who_comes_near_enters_stays_and_leaves()
    {
        PutUp("""
            {"type": "ContentTriggeredByDistance", "distance": 2, "distanceCheckInterval": 0.5,
             "onEnterPrefab": "log.Write('in')", "onStayInRange": "log.Write('here')", "onExitPrefab": "log.Write('out')"}
            """);
        Host.Run(1);
        Assert.Equal("", Heard);
        // Exactly 2 away still counts as in range, while 2.1 below does not.
        Eye = new(0, 0, -2);
        Host.Run(1.1);
        // Checks come 0.5 seconds apart, so 1.1 seconds hold at least two. A further one may fall
        // in, hence only the start is compared.
        Assert.StartsWith("in here here ", Heard);
        Eye = new(0, 0, -2.1f);
        Host.Run(0.6);
        Assert.EndsWith("here out ", Heard);
    }

    [Fact]
    public void A_look_counts_once_until_the_visitor_looks_away()
    {
        LookTowards(new(0, 50, 0));
        PutUp("""{"type": "ContentTriggeredByLookingAt", "checkInterval": 0.1, "onLookAtPrefab": "log.Write('seen')", "onLookAway": "log.Write('lost')"}""");
        Host.Run(0.5);
        Assert.Equal("", Heard);
        LookTowards(new(1, 0, 0));
        // About five checks pass at 0.1 seconds each, yet "seen" is written once.
        Host.Run(0.5);
        LookTowards(new(0, 50, 0));
        Host.Run(0.5);
        Assert.Equal("seen lost ", Heard);
    }

    [Fact]
    public void Whoever_walks_into_a_volume_is_told_once_and_taps_go_through_it()
    {
        PutUp("""
            {"type": "BoxCollider", "size": [1, 2, 1], "isTrigger": true},
            {"type": "ContentTriggeredByTrigger", "onEnterTrigger": "log.Write(event)", "onExitTrigger": "log.Write(event)"},
            {"type": "ColliderTriggerEvents", "onTriggerEnter": "log.Write('in')", "onTriggerExit": "log.Write('out')"}
            """);
        Host.Run(0.2);
        // The ray runs straight through the box, but a trigger volume is no hit for it.
        Assert.Null(Collisions.Nearest(new Ray(new(0, 0, -5), Vector3.UnitZ)));
        // The box ends at z = -0.5, so the visitor enters although the eye is still 0.1 short of
        // it.
        Eye = new(0, 0, -0.6f);
        Host.Run(0.5);
        Eye = new(0, 0, -5);
        Host.Run(0.2);
        // Both components hear the same entry and exit, in the order in which they stand in the
        // JSON.
        Assert.Equal("yes in no out ", Heard);
    }

    [Fact]
    public void A_box_around_a_collider_forgets_who_was_inside_when_it_is_switched_off()
    {
        var thing = PutUp("""
            {"type": "BoxCollider", "size": [2, 2, 2]},
            {"type": "ContentTriggerOnBounds", "_collider": "thing", "onTriggerEnter": "log.Write('in')", "onTriggerExit": "log.Write('out')"}
            """);
        Eye = Vector3.Zero;
        Host.Run(0.7);
        // No time passes between off and on, so "out" must come from the switching itself. The eye
        // has not moved, and the second "in" shows that the earlier stay was forgotten.
        thing.Active = false;
        thing.Active = true;
        Host.Run(0.7);
        Assert.Equal("in out in ", Heard);
    }

    [Fact]
    public void A_tap_selects_a_thing_and_one_elsewhere_lets_go_of_it_once()
    {
        PutUp("""
            {"type": "BoxCollider"},
            {"type": "ContentTriggeredByRaycast", "id": "tap", "onPrefabSelected": "log.Write('on')", "onPrefabDeselected": "log.Write('off')"}
            """);
        LookTowards(Vector3.Zero);
        Scene.Find<ContentTriggeredByRaycast>()!.StartPrefab();
        Tap(0.5f);
        Assert.Equal("on ", Heard);
        Tap(0.1f);
        // The second miss finds nothing selected and must stay silent.
        Tap(0.1f);
        Assert.Equal("on off ", Heard);
    }

    /// <summary>
    /// A length of 2.5 is counted as 3 whole seconds: not over at 2.9, over at 3.1. A delay of -1
    /// starts at once, and a length of 0 ends without a start being told. With delay 1 and length 1
    /// nothing is heard at 0.9, and the end has come by 2.2, after 1 + 1 seconds.
    /// </summary>
    [Theory]
    [InlineData(2.5f, -1, 2.9, "start ")]
    [InlineData(2.5f, -1, 3.1, "start end ")]
    [InlineData(0, -1, 0.1, "end ")]
    [InlineData(1, 1, 0.9, "")]
    [InlineData(1, 1, 2.2, "start end ")]
    public void A_timer_counts_whole_seconds(float length, float delay, double seconds, string heard)
    {
        // The invariant culture keeps 2.5 from being written as "2,5", which would break the JSON.
        PutUp(string.Create(CultureInfo.InvariantCulture,
            $$"""{"type": "ContentTriggeredByTimer", "startOnEnable": true, "timeInSecounds": {{length}}, "delayTimer": {{delay}},""")
            + """ "onTimerStarted": "log.Write('start')", "onTimerEnded": "log.Write('end')"}""");
        Host.Run(seconds);
        Assert.Equal(heard, Heard);
    }

    [Fact]
    public void The_progress_of_a_delayed_count_begins_with_the_count()
    {
        PutUp("""{"type": "ContentTriggeredByTimer", "startOnEnable": true, "timeInSecounds": 1, "delayTimer": 1,"""
            + """ "updateRate": 0.5, "onProgressChanged": "log.Write(event)"}""");
        Host.Run(2.6);
        // A count of 1 second told every 0.5 gives 0, 0.5 and 1, with 0 told twice. The second of
        // delay adds no progress of its own.
        Assert.Equal("0 0 0.5 1 ", Heard);
    }

    [Fact]
    public void A_notice_greets_a_scene_that_appears_late_and_leaves_with_it()
    {
        var thing = PutUp("""{"type": "ContentNotificationTrigger", "showOnStart": true, "notificationTerm": "Button.Okay"}""");
        Host.Run(0.3);
        Assert.Contains(Global.infoOverlay.Toasts, toast => toast.currentTerm == "Button.Okay");
        thing.Active = false;
        Host.Run(1);
        Assert.DoesNotContain(Global.infoOverlay.Toasts, toast => toast.currentTerm == "Button.Okay");
    }
}
