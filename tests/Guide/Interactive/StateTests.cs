/*
 * Checks components that remember or share a state: stored counters, marks for editors, a switch
 * shared with a group, a curtain that hides things, and media that pause one another. PutUp builds
 * a node with the id "thing" from JSON components and, if given, further nodes, and hands it back.
 * Event expressions in that JSON write to a log, which the tests read as Heard. Join supplies the
 * played group for the two tests that look at messages, and must run before the component acts.
 */
using System.Numerics;

namespace Lumavo.Tests.Interactive;

public sealed class StateTests : InteractiveTest
{
    [Fact]
    public void Content_counts_and_clears_up_only_what_it_stored()
    {
        Preferences.Set("theirs", 5);
        var memory = PutUp("""{"type": "ContentPreferencesManager", "onIntPrefCreated": "log.Write(event)", "onIntPrefFound": "log.Write('found')"}""")
            .Get<ContentPreferencesManager>()!;
        memory.IncreaseIntPrefByOne("visits");
        memory.IncreaseIntPrefByOne("visits");
        memory.IncreaseIntPrefByOne("theirs");
        // Each increase raises onIntPrefCreated with the new value, and onIntPrefFound follows if
        // the key existed before. So "visits" gives 1, then 2 and found, and "theirs", stored as 5
        // beforehand, gives 6 and found.
        Assert.Equal("1 2 found 6 found ", Heard);
        memory.DeleteAllPref();
        // Having increased "theirs" does not make it the component's own, so deleting spares it.
        Assert.Equal((false, true), (Preferences.Has("visits"), Preferences.Has("theirs")));
    }

    [Fact]
    public void Only_a_creator_who_edits_sees_the_authors_marks()
    {
        var child = PutUp("""{"type": "ContentOnlyVisibleInEditMode"}""", """{"id": "mark", "parent": "thing"},""").FindNode("mark")!;
        Assert.False(child.Active);
        Global.editToolbar.Show(true);
        Assert.False(child.Active);
        // The persona changes while the toolbar is already open, so the mark has to react to
        // either condition and not just to the toolbar.
        UserManager.CurrentPersona = new Creator();
        Assert.True(child.Active);
        Global.editToolbar.Show(false);
        Assert.False(child.Active);
    }

    [Fact]
    public void A_switch_tells_the_group_and_follows_it_without_an_echo()
    {
        var group = Join();
        var toggle = PutUp("""{"type": "ContentSwitch", "identifier": "lamp", "onSwitchOn": "log.Write(event)", "onSwitchOff": "log.Write(event)"}""")
            .Get<ContentSwitch>()!;
        toggle.SwitchState();
        // The bytes 4, 0, 0, 0 are the length of "lamp" and the last 0 is the "off" flag, so
        // switching on is sent as false.
        Assert.Equal([18, 4, 0, 0, 0, .. "lamp"u8, 0], Assert.Single(group.SentOf(NetTypes.ContentSwitch)));

        void Tell(string identifier, bool off) => group.Tell("ann", NetTypes.ContentSwitch, message =>
        {
            message.Add(identifier);
            message.Add(off);
        });
        // A message for another identifier must be passed over; if it were obeyed, the log or the
        // messages sent would differ below.
        Tell("other", true);
        Tell("lamp", true);
        Host.Run(0.1);
        Assert.Equal("yes no ", Heard);
        // Still the one message from the tap: a state that came from the group is not sent back to
        // it.
        Assert.Single(group.SentOf(NetTypes.ContentSwitch));
    }

    [Fact]
    public void A_curtain_hides_what_stands_in_its_box_and_nothing_else()
    {
        var group = Join();
        // The box is stretched to 2 by 1 by 2 around the origin, so 0.9 along x lies in it and 1.2
        // upwards does not.
        var thing = PutUp("", """
            {"id": "box", "parent": "thing", "scale": [2, 1, 2], "components": [{"type": "BoxCollider", "isTrigger": true}, {"type": "ContentWorldTrigger", "identifier": "box"}]},
            {"id": "inside", "parent": "thing", "position": [0.9, 0, 0], "components": [{"type": "BoxCollider", "size": [0.1, 0.1, 0.1]}]},
            {"id": "outside", "parent": "thing", "position": [0, 1.2, 0], "components": [{"type": "BoxCollider", "size": [0.1, 0.1, 0.1]}]},
            """);
        // The camera stands inside the box as well and must not be hidden with the rest.
        Eye = Vector3.Zero;
        var curtain = thing.FindNode("box")!.Get<ContentWorldTrigger>()!;
        curtain.OnStateRequested("ann");
        Assert.Empty(group.SentOf(NetTypes.ContentWorldTrigger));
        curtain.GetAndHideContent();
        Assert.Equal((false, true, true), (thing.FindNode("inside")!.Active, thing.FindNode("outside")!.Active, Global.arSetupManager!.arCamera.Node.Active));
        curtain.OnStateRequested("ann");
        // Before anything was hidden a request went unanswered. Now hiding and answering make two
        // messages together.
        Assert.Equal(2, group.SentOf(NetTypes.ContentWorldTrigger).Length);
        curtain.ClearContentList();
        Assert.True(thing.FindNode("inside")!.Active);
    }

    [Fact]
    public void One_medium_pauses_the_others_while_the_scene_is_shown()
    {
        var thing = PutUp("""{"type": "AudioSource"}, {"type": "ContentMediaManagerTrigger", "audioSources": ["thing"]}""");
        var (source, pause) = (thing.Get<AudioSource>()!, thing.Get<ContentMediaManagerTrigger>()!);
        // One second of silence, so that the clip cannot end by itself before the asserts.
        source.Clip = AudioClip.FromSamples("tone", new float[44100], 1, 44100);
        pause.OnSceneActivated();
        source.Play();
        pause.TriggerGlobalPause();
        Assert.True(source.IsPlaying);
        // Raised directly and not by this component, whose own pause has just left its source
        // playing.
        MediaManager.Instance!.OnPauseTriggered.Raise(0);
        Assert.False(source.IsPlaying);
    }

    private static PlayedGroup Join()
    {
        // StartService is not awaited, so Host.Run gives it time to get going before "ann" is
        // present and the group answers. The second run lets the answer arrive.
        var group = new PlayedGroup();
        Global.networkManager = new Node("Group").Add(group);
        group.StartService().Forget();
        Host.Run(0.1);
        group.Present.Add("ann");
        group.Answer();
        Host.Run(0.1);
        return group;
    }
}
