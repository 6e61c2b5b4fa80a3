/*
 * Compares an idle canvas full of rows and labels with an empty one, and the scrolling of a long
 * list with that of a short one. NewCanvas resets the host each time it is called, so each
 * measurement has to be finished before the next scene is built. Entries gives the list its cells
 * from one shared template, and frames are stepped by the same fixed time throughout.
 */
using Lumavo.Engine;

namespace Lumavo.Bench;

/// <summary>What a full screen costs while nothing happens, and a long list while it moves.</summary>
public static class InterfaceBench
{
    private const float Frame = 1 / 60f;

    public static void Run()
    {
        NewCanvas();
        var empty = Cost.OfFrames(Step);
        var canvas = NewCanvas();
        // Each row is one node with nine words below it: 200 × 10 makes the 2,000 UI nodes of the
        // report.
        for (int i = 0; i < 200; i++)
        {
            var row = canvas.Child("Row");
            row.Rect.Pin(0, 1, 1200, 60);
            row.Add(new HorizontalLayout { Spacing = 12 });
            for (int k = 0; k < 9; k++) row.Child("Word").Add(new Label { Text = $"Word {k}" });
        }
        for (int i = 0; i < 1000; i++) new Node("Thing").Child("Part");
        Report.Compare("an idle frame with 2,000 UI nodes and 1,000 scene nodes", limit: 2, Cost.OfFrames(Step), "an empty canvas", empty);
        Report.Compare("scrolling a list of 10,000 entries", limit: 1.2, Scroll(10_000), "one of 100", Scroll(100));
        Host.Reset();
    }

    private static Node NewCanvas()
    {
        Host.Reset();
        Host.Start();
        var node = new Node("Canvas");
        node.Add(new Canvas());
        return node;
    }

    private static void Step() => Host.Step(Frame);

    private static Cost Scroll(int count)
    {
        var node = NewCanvas().Child("List");
        node.Rect.Pin(0, 0, 900, 1500);
        var list = node.Add(new RecyclingList { Source = new Entries(count) });
        float way = 25;
        return Cost.OfFrames(() =>
        {
            // Turns round before the position would leave the range. The short list is 100 × 180 =
            // 18,000 long and 1500 of it are in view, which leaves 16,500 to scroll, so the limit
            // of 15,000 suits both lists.
            if (list.ScrollPosition + way is < 0 or > 15_000) way = -way;
            list.ScrollPosition += way;
            Host.Step(Frame);
        });
    }

    private sealed class Entries(int count) : IListSource
    {
        private static readonly Template Row = Template.Of("Row", root =>
        {
            root.Add(new Image());
            root.Add(new Button());
            root.Add(new ListCell());
            root.Child("Title").Add(new Label());
        });

        public int Count => count;

        public float SizeOf(int index) => 180;

        public ListCell CellFor(RecyclingList list, int index)
        {
            var cell = list.Take(Row);
            // Relies on the title being the first child that the template makes; a child added
            // before it there would break this.
            cell.Node.Children[0].Get<Label>()!.Text = $"Entry {index}";
            return cell;
        }
    }
}
