/*
 * Checks what leaves the program and what reaches it: addresses opened outside, links handed over
 * by a second start, and speech shown as captions. The events Links.Left and Links.Opened are
 * collected in lists and compared with what was expected.
 */
namespace Lumavo.Engine.Tests.Device;

public sealed class LinkTests : HostTest
{
    [Theory]
    [InlineData("https://example.org/tour?x=1", true)]
    [InlineData("mailto:help@example.org", true)]
    [InlineData("tel:+4912345", true)]
    [InlineData("example.org", false)]
    [InlineData("/etc/passwd", false)]
    [InlineData("file:///etc/passwd", false)]
    [InlineData("javascript:alert(1)", false)]
    [InlineData("http://", false)]
    [InlineData("--help", false)]
    public void Only_complete_web_mail_and_telephone_addresses_leave_the_program(string address, bool allowed)
    {
        var left = new List<string>();
        // A refused address must answer false and also never be reported here.
        Links.Left += left.Add;
        Assert.Equal(allowed, Links.Open(address));
        Assert.Equal(allowed ? [address] : [], left);
    }

    [Fact]
    public void A_second_start_hands_its_link_to_the_first()
    {
        var folder = Directory.CreateTempSubdirectory("lumavo-test").FullName;
        var opened = new List<string>();
        Links.Opened += opened.Add;
        using (var first = OnlyCopy.Start(folder, null))
        {
            Assert.NotNull(first);
            // Null tells the second start that a copy already runs on this folder; its link goes
            // to that copy.
            Assert.Null(OnlyCopy.Start(folder, "lumavo://join?abc"));
            Assert.Null(OnlyCopy.Start(folder, "lumavo://join?def"));
            // The links arrive while the host steps, so the loop waits and steps in turn, for at
            // least two seconds before it gives up.
            for (var i = 0; i < 200 && opened.Count < 2; i++)
            {
                Thread.Sleep(10);
                Host.Step(1 / 60.0);
            }
            Assert.Equal(["lumavo://join?abc", "lumavo://join?def"], opened);
        }
        // The first copy has been disposed by now, which frees the folder for a new start.
        using var next = OnlyCopy.Start(folder, null);
        Assert.NotNull(next);
    }

    [Fact]
    public void Without_a_voice_captions_show_what_is_said()
    {
        Speech.Speak("Mind the step.");
        Host.Run(0.5);
        Assert.Equal("Mind the step.", Canvas.All.Single().Node.Find<Label>()!.Text);
        Speech.Speak("And the door.");
        Host.Run(0.5);
        // Single also proves that the new caption replaced the old one.
        Assert.Equal("And the door.", Canvas.All.Single().Node.Find<Label>()!.Text);
        Assert.True(Speech.IsSpeaking);
        Host.Run(3);
        Assert.False(Speech.IsSpeaking);
        Assert.Empty(Canvas.All);
    }
}
