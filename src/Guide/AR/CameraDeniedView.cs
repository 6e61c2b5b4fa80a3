/*
 * Covers the camera view with a notice and two buttons while AR is on without permission for the
 * camera. Build makes the view and puts this component on the canvas above it, where it listens
 * for changes of permission and of AR. Either leads to Follow, which works out the need afresh and
 * shows or hides the view. The buttons just send messages, one to open the settings and one to go
 * back to the map.
 */
namespace Lumavo.AR;

/// <summary>Stands before the camera view while the device doesn't let the app look; once it is allowed again, the visit goes on.</summary>
public sealed class CameraDeniedView(GenericViewController view) : Component
{
    private const string Ink = nameof(ColorName.OnboardingForegroundColor);
    private const float Width = 900, IconSize = 132;

    /// <summary>
    /// Any state other than Granted counts as refused, but without AR the view stays away.
    /// </summary>
    private static bool IsNeeded => Global.Instance.arCalibrationManager.IsAREnabled && Permissions.StateOf(DevicePermission.Camera) != PermissionState.Granted;

    public static GenericViewController Build(Node ar)
    {
        var canvas = ar.Screen("Camera Denied Canvas", CanvasOrder.Views);
        var root = canvas.Child("Camera Denied");
        root.Rect.Fill();
        root.Add(new Image { Colour = Theme.Colour(ColorName.OnboardingBackgroundColor) });

        var column = root.Safe().Column("Words", 36, alignment: Alignment.MiddleCentre);
        column.Rect.Pin(0.5f, 0.5f, Width, 100);
        // The height of 100 is a mere start; the fitter derives it from the words and buttons.
        column.Add(new SizeFitter { Vertical = Fit.Preferred });
        column.Picture("camera-off", IconSize, Theme.Colour(Ink));
        column.Words("Title", "CameraDenied.Title");
        column.Words("Body", "CameraDenied.InView");
        column.Sized("Gap", Width, 12);
        column.PrimaryButton("Button.OpenSettings", Messages.Get<OpeniOSSettingsMsg>().Send).Node.Get<LayoutElement>()!.PreferredWidth = Width;
        column.QuietButton("Button.BackToMap", Messages.Get<BackFromCameraDeniedViewMsg>().Send, Ink).Node.Get<LayoutElement>()!.PreferredWidth = Width;

        var view = root.Add(new GenericViewController());
        view.onViewWillAppear.Wire(static () => Global.Instance.infoOverlay.RemoveAllToastsInstantly());
        canvas.Add(new CameraDeniedView(view));
        return view;
    }

    protected override void OnStarted()
    {
        Permissions.Changed += Follow;
        Global.Instance.arCalibrationManager.OnARChanged += Follow;
    }

    protected override void OnDestroyed() => Permissions.Changed -= Follow;

    /// <summary>
    /// Which permission changed doesn't matter, since IsNeeded reads the camera's state itself.
    /// </summary>
    private void Follow(DevicePermission changed) => Follow();

    private void Follow() => view.Show(IsNeeded, null);
}
