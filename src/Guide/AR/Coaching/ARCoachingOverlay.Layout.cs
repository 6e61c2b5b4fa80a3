/*
 * Makes the coaching panel, from the project's template or from the common instructions, and words
 * its last line. The panel starts switched off; ShowPanel wakes it and then has SayWhatComesNext
 * choose the line that suits the current station.
 */
namespace Lumavo.AR;

public sealed partial class ARCoachingOverlay
{
    /// <summary>
    /// Both the term the built panel starts with and the key by which FindNode looks for that line
    /// later, so the two uses must stay the same.
    /// </summary>
    private const string NextStep = "Scan.Floor.Next";

    private Node planeDetectionTutorial = null!;

    public static ARCoachingOverlay Build(Node ar, ProjectConfiguration settings)
    {
        var canvas = ar.Screen("Coaching Canvas", CanvasOrder.Camera);
        var tutorial = settings.planeDetectionTutorialTemplate?.Create(canvas) ?? BuildPanel(canvas);
        tutorial.Active = false;
        return canvas.Add(new ARCoachingOverlay { planeDetectionTutorial = tutorial });
    }

    private static Node BuildPanel(Node canvas)
    {
        var tutorial = canvas.Child("Plane Detection Tutorial");
        tutorial.Rect.Fill();
        var panel = tutorial.Child("Panel");
        panel.Rect.Fill();
        panel.Instructions(0, "Scan.Floor", NextStep);
        panel.Add(new GenericViewController { disableViewNameLogging = true });
        return tutorial;
    }

    /// <summary>Not everywhere there is a board.</summary>
    private void SayWhatComesNext()
    {
        var station = Global.contentManager.currentStation;
        string term = station?.calibrationMode switch
        {
            CalibrationMode.FreePlacement => "Scan.Floor.NextAtHome",
            CalibrationMode.Geospatial => "Scan.Floor.NextInTown",
            CalibrationMode.CloudAnchor => CloudAnchors.CloudAnchorCalibration.HasAnchors(station) ? "Scan.Floor.NextByAnchor" : "Scan.Floor.NextAtHome",
            _ => NextStep,
        };
        // A template without such a node keeps its own words. Without a station, or with a mode
        // not named above, the line is the one the built panel starts with.
        planeDetectionTutorial.FindNode(NextStep)?.Get<TextGraphic>()?.SetTerm(term);
    }
}
