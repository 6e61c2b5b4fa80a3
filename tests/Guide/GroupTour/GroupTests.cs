/*
 * Checks group tours with a PlayedGroup as network manager: Tell delivers a message as if a named
 * device had sent it, and SentOf gives back what this device sent. Begin comes first, then Join,
 * which also settles the host: "me" makes this device the host, "ann" a follower. The tests then
 * press buttons or send messages and read the shared audio and content managers. Only the test of
 * the clocks needs none of this.
 */
namespace Lumavo.Tests.GroupTour;

/// <summary>What the host of a group presses happens on all devices; what others send doesn't count.</summary>
public sealed class GroupTests : StationTest
{
    private readonly PlayedGroup group = new();

    private static AudioManager Audio => Global.audioManager;

    private static AudioSource Source => Global.mainAudioSource;

    private void Join(string host)
    {
        Global.networkManager = new Node("Group").Add(group);
        group.StartService().Forget();
        Host.Run(0.1);
        group.ChooseHost(host);
    }

    private static PoiAudioComponent Hear()
    {
        var player = PoiAudioComponent.Build(Global.poiPanel.PanelLayoutController.scrollContent, "sounds/001-en");
        Host.Run(0.5);
        return player;
    }

    /// <summary>
    /// Writes a state message as a host would: type, playing or not, position in seconds, time of
    /// sending. secondsUnderWay sets that time back, as if the message had travelled so long.
    /// </summary>
    private void TellVoice(bool plays, float position, int secondsUnderWay = 0)
    {
        group.Tell("ann", NetTypes.State, message =>
        {
            message.Add(NetTypes.AudioSync);
            message.Add(plays);
            message.Add(position);
            message.Add((ulong)(Clock.UtcNow.Ticks - secondsUnderWay * TimeSpan.TicksPerSecond));
        });
        Host.Step(1 / 60.0);
    }

    [Fact]
    public void The_hosts_player_tells_the_others_what_it_does_and_where_it_is()
    {
        Begin();
        Join("me");
        var player = Hear();
        player.OnPlayButton();
        player.OnPlayspeedDropdownChanged(1);
        Host.Run(0.5);
        // Pressing play gives the short message; the speed change carries its index 1 as four
        // bytes, lowest first.
        Assert.Equal([[14, 0], [14, 3, 1, 0, 0, 0]], group.SentOf(NetTypes.AudioSync));
        byte[] state = group.SentOf(NetTypes.State)[^1];
        Assert.Equal([11, 14, 1], state[..3]);
        // The source plays on after the message was sent, hence a tolerance of 0.2 here and 0.001
        // once paused.
        Assert.Equal(Source.Time, BitConverter.ToSingle(state, 3), 0.2f);
        // 3 leading bytes, 4 for the position as a float and 8 for the time in ticks make 15.
        Assert.Equal(15, state.Length);

        player.OnPlayButton();
        Host.Run(0.5);
        state = group.SentOf(NetTypes.State)[^1];
        Assert.Equal([11, 14, 0], state[..3]);
        Assert.Equal(Source.Time, BitConverter.ToSingle(state, 3), 0.001f);
    }

    [Fact]
    public void The_others_follow_the_host_and_nobody_else()
    {
        Begin();
        Join("ann");
        var player = Hear();
        // A follower's own press neither starts the voice nor is sent on.
        player.OnPlayButton();
        Host.Run(0.2);
        Assert.False(Audio.isAudioStarted);

        group.Tell("bob", NetTypes.AudioSync, message => message.Add((byte)0));
        Host.Run(0.1);
        Assert.False(Audio.isAudioStarted);
        group.Tell("ann", NetTypes.AudioSync, message => message.Add((byte)0));
        Host.Run(0.1);
        Assert.True(Audio.isAudioStarted);
        Assert.Empty(group.SentOf(NetTypes.AudioSync));
    }

    /// <summary>First this device's clock is set back by an hour, then the other's.</summary>
    [Fact]
    public void The_difference_of_two_clocks_is_forgotten_when_both_are_set_back()
    {
        const long hour = 3_600_000;
        var clocks = new ClockDifference();
        Assert.Equal(0, clocks.Learn(theirs: 2 * hour, ours: 2 * hour, way: 0));
        // The difference is theirs minus ours: two hours less one.
        Assert.Equal(hour, clocks.Learn(theirs: 2 * hour, ours: hour, way: 0));
        long difference = hour;
        // Both clocks now agree, so the old difference of an hour has to be given up within twelve
        // messages, one second apart.
        for (int seconds = 1; seconds <= 12; seconds++) difference = clocks.Learn(hour + 1000 * seconds, hour + 1000 * seconds, way: 0);
        Assert.Equal(0, difference);
    }

    /// <summary>A message that was long under way lies further back; a clock that goes wrong doesn't count.</summary>
    [Theory]
    [InlineData(0.1f, 0, false)]
    [InlineData(20, 0, true)]
    [InlineData(20, 1, true)]
    [InlineData(20, 3600, true)]
    public void A_voice_that_has_fallen_behind_catches_up(float position, int secondsUnderWay, bool moves)
    {
        Begin();
        Join("ann");
        Hear();
        TellVoice(plays: true, position, secondsUnderWay);
        Assert.Equal(moves, Audio.isAudioStarted);
        // A lag of 0.1 is left alone. One second under way leads to 20 + 1 = 21, but an hour is
        // taken for a wrong clock and the voice goes to 20.
        Assert.Equal(moves ? position + (secondsUnderWay == 1 ? 1 : 0) : 0, Source.Time, 0.1f);
    }

    [Fact]
    public void Who_missed_the_hosts_pause_is_silent_with_the_next_word_of_him()
    {
        Begin();
        Join("ann");
        Hear();
        // Starts the voice without a message from the host, so the state sent below is the first
        // word of his pause.
        Audio.Follow(true);
        Host.Run(1);
        TellVoice(plays: false, Source.Time);
        Assert.False(Audio.isAudioStarted);
    }

    /// <summary>In the host's language the story is longer.</summary>
    [Fact]
    public void A_voice_that_has_ended_rests_though_the_hosts_goes_on()
    {
        Begin();
        Join("ann");
        Hear();
        int changes = 0;
        Audio.OnPlayStateChanged += _ => changes++;
        // The positions lie 1 to 1.4 seconds past the clip's end; none of the five messages may
        // start the voice, not even briefly.
        for (int i = 0; i < 5; i++) TellVoice(plays: true, Source.Clip!.Length + 1 + i * 0.1f);
        Assert.Equal((0, false), (changes, Audio.isAudioStarted));
    }

    [Fact]
    public void All_go_to_the_next_scene_together()
    {
        Begin();
        Join("ann");
        var selector = new Node("Selector").Add(new PoiSelectorComponent());
        group.Tell("bob", NetTypes.SceneSync, message => message.Add(true));
        Host.Run(0.5);
        Assert.Equal("001", Global.contentManager.currentScene!.sceneID);
        group.Tell("ann", NetTypes.SceneSync, message => message.Add(true));
        Host.Run(0.5);
        Assert.Equal("002", Global.contentManager.currentScene!.sceneID);

        group.ChooseHost("me");
        Host.Run(2);
        selector.GoToPreviousScene();
        Host.Run(1);
        Assert.Equal("001", Global.contentManager.currentScene!.sceneID);
        // The list holds only the step back made as host, so following ann before sent nothing.
        Assert.Equal([[15, 0]], group.SentOf(NetTypes.SceneSync));
    }

    /// <summary>Only those who stand at the host's station come along.</summary>
    [Theory]
    [InlineData("101", "103")]
    [InlineData("104", "101")]
    public void The_host_takes_the_others_to_another_station(string hostsStation, string expected)
    {
        Begin();
        Join("ann");
        // A follower can't move the group: this call leaves the station at 101.
        Global.stationVisit.ChangeStationTogether("103");
        Assert.Equal("101", Global.contentManager.currentStation!.stationID);
        // The station the host leaves comes first, then the one to go to. This device stands at
        // 101, so it follows from there but stays when the host leaves 104.
        group.Tell("ann", NetTypes.StationSync, message =>
        {
            message.Add(hostsStation);
            message.Add("103");
        });
        Host.Run(0.2);
        Assert.Equal(expected, Global.contentManager.currentStation!.stationID);
    }
}
