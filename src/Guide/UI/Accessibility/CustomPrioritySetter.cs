namespace Lumavo.General;

/// <summary>Takes the reader's focus once the floor is known, if it can be seen then: that is where one goes on.</summary>
public sealed class CustomPrioritySetter : Component
{
    /// <summary>From the beginning: the reader may be switched on later.</summary>
    protected override void OnCreated() => Global.Instance.arCalibrationManager.OnPlaneDetectionDisabled += TakeFocus;

    protected override void OnDestroyed() => Global.Instance.arCalibrationManager.OnPlaneDetectionDisabled -= TakeFocus;

    private void TakeFocus()
    {
        if (ScreenReader.IsEnabled && Node.Get<ReaderElement>() is { } own && ScreenReader.Elements.Contains(own)) own.Select(repeat: true);
    }
}
