namespace Lumavo.AR;

/// <summary>Stands where a station asks for a way of aligning that this guide doesn't have: it says so and leads back.</summary>
public sealed class MissingCalibration : CalibrationMethodBase
{
    public override bool IsAvailable() => false;

    public static void Tell(Action? whenRead = null) => Global.Instance.CreatePopup(
        "Popup.CantAlign.Title", "Popup.CantAlign.Message",
        new PromptButton("Button.Okay", whenRead), Icon.ArStation);

    public override void BeginCalibration(Action<CalibrationData> callback)
    {
        Tell(Messages.Get<CloseARMsg>().Send);
        callback(CalibrationData.Cancelled with { results = CalibrationResults.Failure });
    }

    public override void EndCalibration() { }
}
