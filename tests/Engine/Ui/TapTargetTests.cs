/*
 * Taps the screen over a box with a TapTarget and counts what gets through: a tap on the box does,
 * one 900 beside it, on a disabled target or under a UI card doesn't.
 */
namespace Lumavo.Engine.Tests.Ui;

public sealed class TapTargetTests : UiTest
{
    [Fact]
    public void A_tap_reaches_the_nearest_collider_unless_the_ui_is_before_it()
    {
        new Node("Camera").Add(new Camera { IsMain = true });
        int taps = 0;
        var ship = new Node("Ship") { Position = new(0, 0, 5) };
        ship.Add(new BoxCollider());
        var target = ship.Add(new TapTarget());
        target.Tapped += () => taps++;
        var middle = Screen.Size / 2;
        Tap(middle.X, middle.Y);
        Tap(middle.X + 900, middle.Y);
        Assert.Equal(1, taps);
        target.Enabled = false;
        Tap(middle.X, middle.Y);
        // Enabled again first, so that only the card can hold the next tap back.
        target.Enabled = true;
        Surface(CanvasNode, "card", middle.X - 50, middle.Y - 50, 100, 100);
        Tap(middle.X, middle.Y);
        Assert.Equal(1, taps);
    }
}
