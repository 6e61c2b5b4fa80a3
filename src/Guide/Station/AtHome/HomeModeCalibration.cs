namespace Lumavo.UI.HomeMode;

/// <summary>A scene for the living room belongs where the visitor puts it. The view itself says when that is done.</summary>
public sealed class HomeModeCalibration : CalibrationMethodBase
{
    public override bool IsAvailable() => Global.Instance.arCalibrationManager.IsAREnabled;

    public override void BeginCalibration(Action<CalibrationData> callback) => Global.Instance.homeModeController.Show();

    public override void EndCalibration() => Global.Instance.homeModeController.Hide();
}
