using System.IO.Compression;
using System.Text;
using Lumavo.Relay.Tests;
using static Lumavo.Relay.Tests.RawClient;

namespace Lumavo.Tests.GroupTour;

/// <summary>How guests find their guide, and whom they obey.</summary>
public sealed class RelayTransportTests : RelayedTest
{
    private static readonly byte[] App = Text("group");

    private static RelayTransport Transport => Global.relayTransport!;

    private static string Scene => Global.contentManager.currentScene!.sceneID;

    private static void Command(RawClient sender, string speaker, string json, bool isPacked = false, byte[]? text = null) =>
        sender.Send(2, [.. Text(speaker), 0, .. BitConverter.GetBytes((ulong)new DateTimeOffset(Clock.UtcNow).ToUnixTimeMilliseconds()), isPacked ? (byte)1 : (byte)0, .. text ?? Encoding.UTF8.GetBytes(json)]);

    private static string SceneCommand(string sender, string scene) =>
        $$"""{"command":10,"param":{"stringParam":"{{scene}}"},"schedule":0,"fromPeer":"{{sender}}","toPeer":"","scheduleEpochTime":0}""";

    [Fact]
    public void A_guest_finds_the_only_group_and_obeys_its_guide_alone()
    {
        var (guide, other) = (Meet(), Meet());
        guide.Ask(3, 3, App, Text("417-k3f9x2"));
        other.Ask(3, 1, App, Text("417-k3f9x2.1"));
        Enter("../../editions/group");
        WaitFor(() => Transport.PeerId != "", "No group is found");
        Assert.Equal((417, true), (Transport.Group!.Number, Transport.IsLed));

        Command(other, other.Id, SceneCommand(other.Id, "002"));
        Command(other, guide.Id, SceneCommand(guide.Id, "002"));
        Command(guide, guide.Id, "", isPacked: true, text: [1, 2, 3]);
        Command(guide, guide.Id, "", isPacked: true, text: Bomb());
        Command(guide, guide.Id, SceneCommand(guide.Id, "003"));
        WaitFor(() => Scene != "001", "The guide isn't followed");
        Assert.Equal("003", Scene);

        // The same guide comes back under another id of the relay.
        guide.Dispose();
        WaitFor(() => Transport.PeerId == "", "The end of the group isn't heard");
        Assert.True(Transport.IsLed);
        Meet().Ask(3, 3, App, Text("417-k3f9x2"));
        WaitFor(() => Transport.PeerId != "", "The guide isn't found again", seconds: 3);
    }

    [Fact]
    public void With_several_guides_on_the_way_a_guest_says_who_theirs_is()
    {
        foreach (string name in (string[])["417-k3f9x2", "518-aaaaaa"]) Meet().Ask(3, 3, App, Text(name));
        Enter("../../editions/group");
        Touch("Skip the introduction");
        WaitFor(() => Sees("518"), "Nobody asks");
        Assert.Equal("", Transport.PeerId);
        Touch("518");
        WaitFor(() => Transport.PeerId != "", "The choice doesn't count");
        Assert.Equal(518, Transport.Group!.Number);
        WaitFor(() => !Sees("417"), "The question stays");
    }

    [Fact]
    public void Two_guides_never_have_the_same_number()
    {
        Enter("../../editions/group");
        var own = GroupName.OfThisDevice();
        Meet().Ask(3, 3, App, Text($"{own.Number}-zzzzzz"));
        UserManager.CurrentPersona = new Guide();
        Global.guideIndicatorController.SetExpectedGuests(2);
        WaitFor(() => Transport.PeerId != "", "No group opens");
        Assert.NotEqual(own.Number, Transport.Group!.Number);
        Assert.Equal(own.Mark, Transport.Group.Mark);
    }

    private static bool Sees(string text) => Scenes.FindAll<TextGraphic>().Any(label => label.Text == text && label.Node.ActiveInTree);

    /// <summary>A small text that would fill the memory.</summary>
    private static byte[] Bomb()
    {
        using var packed = new MemoryStream();
        using (var packing = new GZipStream(packed, CompressionLevel.Fastest))
            for (int i = 0; i < 40; i++) packing.Write(new byte[1 << 20]);
        return packed.ToArray();
    }
}
