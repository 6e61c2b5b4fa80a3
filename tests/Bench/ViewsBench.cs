/*
 * Measures the frames in which the settings, the login and a popup open, and what each costs while
 * it stays open, against a baseline of the screen without them. Run lets the guide settle and
 * takes that baseline once, before any view has been shown. Measure opens and closes a view twenty
 * times through the two actions it is given. MeasureTexts instead builds whole screens of texts
 * from two templates and compares the kit's texts with plain labels.
 */
using Lumavo.Engine;
using Lumavo.General;
using Lumavo.UI;
using Lumavo.UI.Widgets;

namespace Lumavo.Bench;

/// <summary>The dearest frame while a view opens, and what an open one costs while nothing happens, beside the screen without it.</summary>
public static class ViewsBench
{
    private const float Frame = 1 / 60f;
    /// <summary>
    /// At 1/60 s a frame, 40 frames give an opening or a closing two thirds of a second to play
    /// out.
    /// </summary>
    private const int Openings = 20, FramesToOpen = 40;
    private const double MostMilliseconds = 16;
    private const int Texts = 100, Screens = 60;

    public static void Run()
    {
        using var guide = new DemoGuide();
        Host.Run(5);
        var global = Global.Instance;
        var bare = Cost.OfFrames(Step);
        Measure("the settings", bare, () => global.settingsViewController.Show(), () => global.settingsViewController.Hide());
        Measure("the login", bare, () => global.loginViewController.Show(), () => global.loginViewController.Hide());
        MeasureTexts();
        Measure("a popup", bare,
            () => global.CreatePopup("Popup.Error.Title", "Popup.LoginFailed.Message", [new("Button.Yes"), new PromptButton("Button.No")]),
            () => global.genericPopup.ResetPrompt());
    }

    /// <summary>What whoever hears the screen or wants large letters costs everybody else.</summary>
    private static void MeasureTexts()
    {
        // Both templates go through Fill and get the same sentences and the same style, so only
        // the way a text is made differs.
        var kit = Template.Of("Kit", static root => Fill(root, static (under, text) => under.Say("Body", text)));
        var bare = Template.Of("Bare", static root => Fill(root, static (under, text) =>
        {
            var label = under.Child(text).Add(new RichLabel { TakesTouches = false });
            label.Apply(Theme.Text("Body").Style);
            label.SetTerm(text);
        }));
        var canvas = new Node("Texts");
        canvas.Add(new Canvas { SortOrder = 10_000 });
        var times = (Kit: new double[Screens], Bare: new double[Screens]);
        // One of each in every turn, so that slow changes in the machine touch both medians alike.
        for (int i = 0; i < Screens; i++) (times.Kit[i], times.Bare[i]) = (Open(kit), Open(bare));
        canvas.Destroy();
        double own = Cost.Percentile(times.Kit, 0.5), plain = Cost.Percentile(times.Bare, 0.5);
        Console.WriteLine($"A screen with {Texts} texts, the reader off: {own:0.00} ms, of bare texts {plain:0.00} ms; {own / plain:0.00} times (at most 1.2)");

        double Open(Template screen)
        {
            double start = Cost.OwnTime();
            var opened = screen.Create(canvas);
            Step();
            // Covers creation and the first frame. The removal and the step after it come later,
            // so neither counts here nor spills into the next screen.
            double took = Cost.OwnTime() - start;
            opened.Destroy();
            Step();
            return took;
        }
    }

    private static void Fill(Node root, Action<Node, string> say)
    {
        root.Rect.Fill();
        root.Add(new VerticalLayout());
        for (int i = 0; i < Texts; i++) say(root, $"Text {i} of a page that somebody opens");
    }

    private static void Measure(string view, Cost bare, Action open, Action close)
    {
        double dearest = 0;
        for (int time = 0; time < Openings; time++)
        {
            double worst = 0;
            for (int frame = 0; frame < FramesToOpen; frame++)
            {
                double start = Cost.OwnTime();
                // Opened inside the timed span, so the work of the call itself belongs to the
                // first of the frames.
                if (frame == 0) open();
                Step();
                worst = Math.Max(worst, Cost.OwnTime() - start);
            }
            // The first opening is reported alone, because work done only once falls into it;
            // dearest is the worst frame of the other nineteen.
            if (time == 0) Console.WriteLine($"{view}, opened for the first time: {worst:0.0} ms in one frame (at most {MostMilliseconds})");
            else dearest = Math.Max(dearest, worst);
            // Taken before close, when the 40 frames of the last opening are over, so it sees the
            // view open and still.
            if (time == Openings - 1) Report.Compare($"{view} at rest", limit: 1.1, Cost.OfFrames(Step), "the map alone", bare);
            close();
            for (int frame = 0; frame < FramesToOpen; frame++) Step();
        }
        Console.WriteLine($"{view}, opened again: {dearest:0.0} ms");
    }

    private static void Step() => Host.Step(Frame);
}
