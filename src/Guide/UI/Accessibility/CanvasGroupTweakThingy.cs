namespace Lumavo.General;

/// <summary>On a small phone what lies over the camera's picture lets it shine through.</summary>
public sealed class CanvasGroupTweakThingy(params CanvasGroup[] canvasGroups) : Component
{
    /// <summary>The picture shines through, and words can still be read.</summary>
    private const float targetAlpha = 0.65f;

    private const int SmallHeight = 1920;

    static CanvasGroupTweakThingy() => Host.OnReset(static () => IsSmallScreen = false);

    public static bool IsSmallScreen { get; private set; }

    private static bool IsAROn => Global.Instance.arCalibrationManager.IsAREnabled;

    protected override void OnStarted()
    {
        if (MobileDeviceInfo.GetDeviceType() != MobileDeviceInfo.MobileDeviceType.Phone || Screen.Height > SmallHeight)
        {
            Destroy();
            return;
        }
        IsSmallScreen = true;
        Global.Instance.arCalibrationManager.OnARChanged += Fade;
    }

    protected override void OnDestroyed()
    {
        if (IsSmallScreen) Global.Instance.arCalibrationManager.OnARChanged -= Fade;
    }

    /// <summary>Others fade these groups in, too.</summary>
    protected override void OnLateUpdate()
    {
        if (!IsSmallScreen || !IsAROn) return;
        foreach (var group in canvasGroups) group.Alpha = Math.Clamp(group.Alpha, 0, targetAlpha);
    }

    private void Fade()
    {
        foreach (var group in canvasGroups) group.Alpha = IsAROn ? targetAlpha : 1;
    }
}
