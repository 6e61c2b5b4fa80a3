/*
 * Checks the keyboard that the engine draws on a canvas of its own. Press finds a key there by its
 * node name and taps it, so the keyboard must be up before the first press.
 */
namespace Lumavo.Engine.Tests.Device;

using Device = Lumavo.Engine.Device;

public sealed class KeyboardTests : HostTest
{
    [Fact]
    public void It_rises_while_a_text_is_edited_and_its_keys_type_into_the_field()
    {
        var canvas = new Node("Canvas");
        canvas.Add(new Canvas());
        var field = canvas.Child("Field").Add(new TextField());
        field.BeginEdit();
        Host.Run(0.5);
        // Editing alone raises nothing while ShowsKeyboard is not set.
        Assert.Equal(0, Device.KeyboardHeight);

        Device.ShowsKeyboard = true;
        Host.Run(0.5);
        Assert.InRange(Device.KeyboardHeight, Screen.Height * 0.3f, Screen.Height * 0.5f);
        // The delete key takes the b away again: "mob", "mo", "mol", "mole".
        foreach (var key in (string[])["m", "o", "b", "delete", "l", "e"]) Press(key);
        Assert.Equal(("mole", true), (field.Text, field.IsEditing));

        Press("enter");
        Host.Run(0.5);
        Assert.Equal((false, 0f), (field.IsEditing, Device.KeyboardHeight));
    }

    private static void Press(string key)
    {
        var board = Canvas.All.Single(canvas => canvas.Node.Name == "Keyboard").Node;
        InputFeed.Press(0, Pointer.ScreenPoint(board.FindNode(key)!));
        Host.Run(0.05);
        InputFeed.Release(0);
        Host.Run(0.05);
    }
}
