using System.Numerics;

namespace Lumavo.Engine.Tests.Ui;

public sealed class ScreenReaderTests : UiTest
{
    private readonly List<string> read = [];

    private ReaderElement Element(Node parent, string text, float y)
    {
        var node = Surface(parent, text, 0, y, 400, 100);
        node.Add(new Button()).Click += () => read.Add(text + " pressed");
        return node.Add(new ReaderElement { Text = text });
    }

    [Fact]
    public void Swipes_walk_through_the_elements_and_a_double_tap_presses_one()
    {
        var first = Element(CanvasNode, "first", 800);
        var panel = CanvasNode.Child("panel");
        panel.Rect.Fill();
        var group = panel.Add(new ReaderGroup());
        Element(panel, "second", 600);
        Element(CanvasNode, "third", 400);
        ScreenReader.FocusChanged += element => read.Add(element!.Text);
        first.Select();
        Tap(50, 850);
        Assert.Equal(["first pressed"], read);
        read.Clear();

        ScreenReader.IsActive = true;
        Tap(50, 850);
        Host.Run(0.5);
        Drag(new(100, 100), new(300, 100), 0.1f);
        group.Enabled = false;
        Drag(new(300, 100), new(100, 100), 0.1f);
        Drag(new(100, 100), new(300, 100), 0.1f);
        Host.Run(0.5);
        Tap(900, 100);
        Tap(900, 100);
        Assert.Equal(["first", "second", "first", "third", "third pressed"], read);
    }
}
