/*
 * Measures two things on a freshly reset host: a frame in which nothing changes, with thousands of
 * nodes and with next to none, and the scrolling of a long list beside a short one. Idle and
 * Scroll each build their scene from nothing and return the Cost of stepping it, so the order of
 * the runs leaves no nodes behind. Rows feeds the list with cells of one template, whose Row
 * writes its text anew on each Refresh.
 */
using Lumavo.Engine;

namespace Lumavo.Bench;

/// <summary>A frame in which nothing happens, beside one without any nodes; and scrolling a long list beside a short one.</summary>
public static class FrameBench
{
    private const int Panels = 2000, Bodies = 1000;
    private const float RowHeight = 120, Way = 23;

    public static void Run()
    {
        // The tuple is evaluated from left to right: the pixels are read after the empty scene has
        // run, so the difference printed below belongs to the full scene alone.
        var (empty, before) = (Idle(panels: 0, bodies: 0), PaintRun.PaintedPixels);
        var idle = Idle(Panels, Bodies);
        Console.WriteLine($"idle frame with {Panels} UI and {Bodies} scene nodes: {idle.Milliseconds:0.000} ms; without any: {empty.Milliseconds:0.000} ms; "
            + $"{idle.BytesPerFrame} B a frame and {PaintRun.PaintedPixels - before} pixels painted (none of either allowed)");
        Report.Compare("scrolling 10,000 entries", limit: 1.1, Scroll(10_000), "100 entries", Scroll(100));
    }

    private static Cost Idle(int panels, int bodies)
    {
        Host.Reset();
        Host.Start(new HostOptions());
        new Node("Camera").Add(new Camera { IsMain = true });
        var canvas = new Node("Canvas");
        canvas.Add(new Canvas());
        for (int i = 0; i < panels; i++)
        {
            var panel = canvas.Child("Panel");
            panel.Add(new RoundedImage());
            // Fifty panels to a row, 20 units apart: panel 51 stands at (20, 20), and 2000 panels
            // make 40 rows.
            panel.Rect.Anchored = new(i % 50 * 20, i / 50 * 20);
        }
        // Mesh and material are shared by all bodies, which fill a block of 10 by 10 by 10: body
        // 123 stands at (3, 1, 7).
        var box = Mesh.Box(new(1));
        var material = new Material("Lit");
        for (int i = 0; i < bodies; i++)
            new Node("Body") { Position = new(i % 10, i / 100, 5 + i / 10 % 10) }.Add(new MeshRenderer { Mesh = box, SharedMaterial = material });
        return Cost.OfFrames(() => Host.Step(1 / 60.0));
    }

    private static Cost Scroll(int entries)
    {
        Host.Reset();
        Host.Start(new HostOptions());
        var canvas = new Node("Canvas");
        canvas.Add(new Canvas());
        var list = canvas.Child("List").Add(new RecyclingList { Source = new Rows(entries) });
        list.Node.Rect.Fill();
        // There and back, so that both lists have room enough.
        int frame = 0;
        return Cost.OfFrames(() =>
        {
            // Goes from 2300 down to 0 in 100 frames and back up again. The short list is 100 ×
            // 120 = 12,000 long, so both lists make the same way.
            list.ScrollPosition = Math.Abs(frame++ % 200 - 100) * Way;
            Host.Step(1 / 60.0);
        });
    }

    private sealed class Rows(int count) : IListSource
    {
        private readonly Template row = Template.Of("Row", root => root.Add(new Row()));

        public int Count => count;

        public float SizeOf(int index) => RowHeight;

        public ListCell CellFor(RecyclingList list, int index)
        {
            var cell = list.Take(row);
            cell.Refresh();
            return cell;
        }
    }

    private sealed class Row : ListCell
    {
        private Label? label;

        /// <summary>
        /// Made once for each cell; Refresh relies on it and only changes the text, so a cell used
        /// again needs no new nodes.
        /// </summary>
        protected override void OnCreated() => label = Node.Add(new Label());

        public override void Refresh() => label!.Text = Index % 2 == 0 ? "The Ropewalk" : "Customs Quay";
    }
}
