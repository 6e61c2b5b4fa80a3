/*
 * Tests how a scene waits for the members of a group, and how the group's messages are written and
 * read. Join puts a PlayedGroup in place of the network manager and fills it with names, Calibrate
 * brings this device to the point where a path leads to the scene, and WalkToScene moves the
 * camera to its end. The other devices arrive when a test sends their messages through group.Tell.
 * The scene's state shows whether the guide is still waiting.
 */
using System.Numerics;

namespace Lumavo.Tests.AR;

/// <summary>A group whose other devices are played by hand.</summary>
public sealed class GroupRevealTests : ArTest
{
    private readonly PlayedGroup group = new();

    private static AppStatus.ARState State => AppStatus.Instance!.arState;

    private void Join(params string[] others)
    {
        Global.networkManager = new Node("Group").Add(group);
        // The service has to run before the others are added and answer; the count then includes
        // this device, hence one more than the names given.
        group.StartService().Forget();
        Host.Run(0.1);
        group.Present.AddRange(others);
        group.Answer();
        Host.Run(0.1);
        Assert.Equal(others.Length + 1, group.GetConnectedUsersCount());
    }

    private static void Calibrate()
    {
        SwitchOn();
        FindFloor();
        SeePrint(new(1, 0.2f, 3), Angles.ToRotation(-90, 0, 0));
        // Set by hand in place of a guide who starts the tour, so that the way to the scene can
        // appear.
        Global.guideModeController.isTourStarted = true;
        Assert.True(Host.RunUntil(() => Global.guidingSplineManager.GetTarget() is not null, 20), "Nothing leads to the scene.");
    }

    private static void WalkToScene()
    {
        Global.arSetupManager!.arCamera.Node.Position = Global.guidingSplineManager.GetTarget()!.Position;
        Host.Run(3);
    }

    [Fact]
    public void A_scene_waits_until_everybody_has_arrived()
    {
        Join("ann", "bob");
        Calibrate();
        group.Tell("ann", NetTypes.ContentWorldTrigger);
        group.Tell("ann", NetTypes.UserCalibrated);
        Host.Run(0.1);
        // Only UserCalibrated counts as an arrival, not the message before it. This device is
        // missing as well, since it is calibrated but has not walked to the scene.
        Assert.Equal(["ann"], Global.currentLocationManager.calibratedUsers.Keys);

        WalkToScene();
        Assert.Equal(AppStatus.ARState.directingToScene, State);
        // The kind of a message is its last byte.
        Assert.Contains(group.Sent, message => message[^1] == (byte)NetTypes.UserCalibrated);
        // Sorted downwards, "me" comes before "ann", so the order of arrival doesn't matter here.
        Assert.Equal(["me", "ann"], Global.currentLocationManager.calibratedUsers.Keys.OrderDescending());

        group.Tell("bob", NetTypes.UserCalibrated);
        Host.Run(0.1);
        Assert.Equal(AppStatus.ARState.sceneVisible, State);

        // At the next scene they wait for each other again, whoever took this device there.
        Global.stationVisit.ShowScene("002");
        Assert.True(Host.RunUntil(() => Global.guidingSplineManager.GetTarget() is not null, 20), "Nothing leads to the next scene.");
        WalkToScene();
        // Had the arrivals at the first scene been kept, this one would show at once.
        Assert.Equal(AppStatus.ARState.directingToScene, State);
    }

    [Fact]
    public void Whoever_led_a_group_no_longer_counts_it_once_all_have_left()
    {
        Global.IsHost = true;
        Join("ann");
        Calibrate();
        WalkToScene();
        group.Tell("ann", NetTypes.UserCalibrated);
        Host.Run(0.1);
        Assert.Equal((AppStatus.ARState.sceneVisible, "2/2"), (State, Counted()));
        group.StopService().Forget();
        Messages.Get<CloseARMsg>().Send();
        Host.Run(1);
        Assert.Null(Counted());

        // Finds a visible label such as "2/2" by its first two characters, and gives null when
        // there is none.
        static string? Counted() =>
            Engine.Scenes.FindAll<RichLabel>().Find(label => label.Node.ActiveInTree && label.PlainText is ['0' or '1' or '2', '/', ..])?.PlainText;
    }

    [Fact]
    public void Who_falls_silent_is_no_longer_waited_for()
    {
        Join("ann");
        Calibrate();
        WalkToScene();
        Assert.Equal(AppStatus.ARState.directingToScene, State);
        // Ann never reports her arrival; she just stops being present. Within 16 s she is dropped
        // from the group, and that alone lets the scene appear.
        group.Present.Clear();
        Host.Run(16);
        Assert.Equal(AppStatus.ARState.sceneVisible, State);
        Assert.Equal(["me"], group.GetConnectedUsers());
    }

    [Fact]
    public void Fields_come_back_as_they_were_written_and_a_cut_message_reads_as_nothing()
    {
        var wire = new NetSerializer();
        wire.Add(" ");
        wire.Add("ä");
        wire.Add(true);
        wire.Add(-7);
        wire.Add(1.5f);
        wire.Add(ulong.MaxValue);
        var message = wire.GetBuffer();
        // A text is its length in four bytes, lowest first, then its UTF-8 bytes. The blank is
        // written as length 0 and comes back empty, "ä" takes 4 + 2 bytes, true takes one: 11 in
        // all.
        Assert.Equal([0, 0, 0, 0, 2, 0, 0, 0, 0xC3, 0xA4, 1], message[..11].ToArray());
        wire.Read(message);
        Assert.Equal(("", "ä", true, -7, 1.5f, ulong.MaxValue), (wire.GetString(), wire.GetString(), wire.GetBool(), wire.GetInt(), wire.GetFloat(), wire.GetULong()));
        // Three bytes are too few for a number or a length, so reading gives 0 and an empty text
        // instead of throwing.
        wire.Read(message[..3]);
        Assert.Equal((0, ""), (wire.GetInt(), wire.GetString()));
    }
}
