/*
 * Measures frames of the window with the station's sheet open and speaking, then with it in
 * constant movement, each beside the map alone. The order matters: the map is measured before the
 * sheet is built, and that one reading serves both comparisons.
 */
using Lumavo.Engine;
using Lumavo.General;
using Lumavo.UI;
using Lumavo.UI.Panels.POIPanel.Components;
using Lumavo.UI.Panels.POIPanel.Core;

namespace Lumavo.Bench;

/// <summary>The station's sheet while it swings open and shut and its voice speaks, drawn in a window.</summary>
public static class SheetBench
{
    /// <summary>
    /// Of 300 sorted times the 99th percentile is at index 297, the third dearest frame.
    /// </summary>
    private const int Frames = 300;

    public static void Run()
    {
        using var guide = new DemoGuide(HostMode.Window);
        Play(120);

        var idle = Cost.OfFrames(Host.PlayFrame, Frames);
        var sheet = PoiPanelLayoutController.Build(new Node("Stage").Screen("Canvas", CanvasOrder.Popups));
        sheet.navBarContent.Sized("Head", float.NaN, 200);
        PoiAudioComponent.Build(sheet.scrollContent, "sounds/001-en");
        PoiTextComponent.Build(sheet.scrollContent, string.Join(" ", Enumerable.Repeat("She came in on the evening tide.", 60)));
        Play(60);
        Global.Instance.audioManager.OnAudioPlayButton();
        sheet.Open();
        Play(60);
        Report.Compare("the open sheet while its voice speaks", limit: 1.5, Cost.OfFrames(Host.PlayFrame, Frames), "the map alone", idle);
        Report.Compare("the sheet while it swings", limit: 2, Cost.OfFrames(() => Swing(sheet), Frames), "the map alone", idle);
    }

    private static void Swing(PoiPanelLayoutController sheet)
    {
        // Starts the next movement as soon as the last has ended, told by whether the sheet is
        // more than half open, so that hardly a measured frame finds it at rest.
        if (!sheet.IsAnimating) sheet.Show(sheet.Openness > 0.5f, false, 0);
        Host.PlayFrame();
    }

    private static void Play(int frames)
    {
        for (int i = 0; i < frames; i++) Host.PlayFrame();
    }
}
