/*
 * Gives the script player single commands on a screen built by hand and checks what they do or why
 * they are refused. The constructor builds the screen and steps one frame, and each button notes
 * its name in pressed when it is clicked. Refusals come as exceptions, which the tests record and
 * compare by their text.
 */
using System.Numerics;
using Lumavo.Desktop.Script;
using Lumavo.Engine;

namespace Lumavo.Desktop.Tests;

/// <summary>Commands against a small screen: two buttons, one of them covered, and a disabled one.</summary>
public sealed class ScriptTests : HostTest
{
    private readonly List<string> pressed = [];
    private readonly ScriptPlayer player;
    private readonly Node canvas;

    public ScriptTests()
    {
        canvas = new Node("Screen");
        canvas.Add(new Canvas());
        player = new ScriptPlayer(new Pace(isReal: false));
        Button("Open", 300);
        Button("Hidden", 600);
        Button("Off", 900).Interactable = false;
        // Has the same place and size as Hidden but is added after it, so it lies on top and
        // catches the finger. The others stand 300 apart and are 200 wide, so they don't overlap.
        Surface("Curtain", 600).Add(new Image());
        Host.Step(1 / 60.0);
    }

    [Theory]
    [InlineData("tap Open", null)]
    [InlineData("tap \"Open it\"", null)]
    [InlineData("tap 194 615", null)]
    [InlineData("tap Hidden", "covered by Screen/Curtain")]
    [InlineData("tap Off", "disabled")]
    [InlineData("tap it", "3 times")]
    [InlineData("tap Nothing", "can't be seen")]
    [InlineData("tap", "needs a text")]
    [InlineData("tap Open now", "doesn't take \"now\"")]
    [InlineData("jump", "no command jump")]
    public void A_tap_reaches_what_a_finger_could(string command, string? refusal)
    {
        // "tap it" is refused because the labels of all three buttons contain "it", and the player
        // doesn't choose between them.
        var failure = Record.Exception(() => player.Do(command));
        if (refusal is null) Assert.Null(failure);
        else Assert.Contains(refusal, failure?.Message);
        // Compares the whole list, so an accepted tap must click Open exactly once and a refused
        // one must click nothing.
        Assert.Equal(refusal is null ? ["Open"] : [], pressed);
    }

    [Theory]
    [InlineData("expect \"Open it\"", true)]
    [InlineData("expect-not \"Open it\"", false)]
    [InlineData("expect state texts \"Off it\"", true)]
    [InlineData("expect state texts Off", false)]
    [InlineData("wait-for \"Later\" 1", false)]
    [InlineData("wait-for \"Later\" 3", true)]
    public void Conditions_hold_or_fail(string command, bool holds)
    {
        // The text changes after two seconds, so waiting one second for it fails and waiting three
        // succeeds. The label reads "Off it", and a state check for "Off" alone fails because it
        // wants the whole text.
        Timers.After(2, () => canvas.At("Open/Label")!.Get<Label>()!.Text = "Later");
        Assert.Equal(holds, Record.Exception(() => player.Do(command)) is null);
    }

    [Fact]
    public void Two_fingers_spread_and_turn()
    {
        var (spread, twist) = (1f, 0f);
        Fingers.Held += finger =>
        {
            // The event comes for each finger, while spread and twist are reckoned over all of
            // them. Without this line two fingers would count each change twice.
            if (finger.Index != 0) return;
            // Spread is a factor, so the steps are multiplied from 1, as 1.25 × 1.6 makes 2; twist
            // is an angle, so its steps are added from 0.
            spread *= Fingers.Spread(Fingers.All);
            twist += Fingers.Twist(Fingers.All);
        };
        player.Do("pinch 2");
        player.Do("twist 90");
        Assert.Equal(2, spread, 0.01);
        Assert.Equal(90, twist, 0.5);
    }

    [Fact]
    public void An_error_in_the_log_fails_the_command()
    {
        // The error falls into the middle of the one-second wait, so the command must notice it
        // while it is running.
        Timers.After(0.5, () => Log.Error("The lamp fell."));
        Assert.Contains("The lamp fell.", Assert.Throws<ScriptException>(() => player.Do("wait 1")).Message);
        Assert.Contains("The lamp fell.", TakeErrors());
    }

    public override void Dispose()
    {
        player.Dispose();
        base.Dispose();
    }

    /// <summary>
    /// The label is the name followed by "it", which lets a command address a button by node name
    /// or by text. A click notes the name alone.
    /// </summary>
    private Button Button(string name, float x)
    {
        var node = Surface(name, x);
        node.Add(new Image());
        var label = node.Child("Label");
        label.Rect.Fill();
        label.Add(new Label { Text = name + " it" });
        var button = node.Add(new Button());
        button.Click += () => pressed.Add(name);
        return button;
    }

    private Node Surface(string name, float x)
    {
        var node = canvas.Child(name);
        node.Rect.Anchor(Vector2.Zero, Vector2.Zero);
        node.Rect.SizeDelta = new(200, 200);
        node.Rect.Anchored = new(x, 300);
        return node;
    }
}
