using Lumavo.Engine;
using Lumavo.General;
using Lumavo.UI.Widgets;

namespace Lumavo.Bench;

/// <summary>The dearest frame while a view opens, and what an open one costs while nothing happens, beside the screen without it.</summary>
public static class ViewsBench
{
    private const float Frame = 1 / 60f;
    private const int Openings = 20, FramesToOpen = 40;
    private const double MostMilliseconds = 16;

    public static void Run()
    {
        using var guide = new DemoGuide();
        Host.Run(5);
        var global = Global.Instance;
        var bare = Cost.OfFrames(Step);
        Measure("the settings", bare, () => global.settingsViewController.Show(), () => global.settingsViewController.Hide());
        Measure("the login", bare, () => global.loginViewController.Show(), () => global.loginViewController.Hide());
        Measure("a popup", bare, () => global.CreatePopup("Popup.Error.Title", "Popup.LoginFailed.Message", [new("Button.Yes"), new PromptButton("Button.No")]), () => global.genericPopup.ResetPrompt());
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
                if (frame == 0) open();
                Step();
                worst = Math.Max(worst, Cost.OwnTime() - start);
            }
            if (time == 0) Console.WriteLine($"{view}, opened for the first time: {worst:0.0} ms in one frame (at most {MostMilliseconds})");
            else dearest = Math.Max(dearest, worst);
            if (time == Openings - 1) Report.Compare($"{view} at rest", limit: 1.1, Cost.OfFrames(Step), "the map alone", bare);
            close();
            for (int frame = 0; frame < FramesToOpen; frame++) Step();
        }
        Console.WriteLine($"{view}, opened again: {dearest:0.0} ms");
    }

    private static void Step() => Host.Step(Frame);
}
