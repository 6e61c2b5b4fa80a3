namespace Lumavo.UI;

/// <summary>The guide's canvases from back to front.</summary>
public enum CanvasOrder
{
    Camera = 0,
    BelowMap = 9,
    Map = 10,
    Panel = 20,

    /// <summary>A client's page hides the guide's own map with all that belongs to it.</summary>
    WebMap = 25,
    Views = 30,
    Idle = 35,
    Onboarding = 40,
    Menus = 50,
    Login = 55,

    /// <summary>The settings that lead there may stand above the login.</summary>
    Support = 58,
    Loading = 60,
    Help = 70,
    Toasts = 75,
    Popups = 80,
    Banners = 90,
}

public static class Canvases
{
    /// <summary>Screen pixels per unit: phones show the design as it is, tablets a little smaller.</summary>
    private static readonly OrientationScalerPreset Scales = new()
    {
        scaleDefinitions =
        [
            new(MobileDeviceClassByScreen.iPhoneXXS13, 1, 1),
            new(MobileDeviceClassByScreen.iPhone6sToXR, 1, 1),
            new(MobileDeviceClassByScreen.iPadMini, 0.67f, 0.67f),
        ],
    };

    /// <summary>Canvases on this layer belong to the camera view: they make way when a picture is taken.</summary>
    public const string CameraLayer = "UI";

    /// <summary>A canvas above the camera and the map, in the place that its order gives it.</summary>
    public static Node Screen(this Node under, string name, CanvasOrder order)
    {
        var node = under.Child(name);
        node.Add(new Canvas { SortOrder = (int)order });
        node.SizedForDevice();
        return order == CanvasOrder.Camera ? node.OverCamera() : node;
    }

    /// <summary>Shows the canvas as large as all others are on this device.</summary>
    public static Node SizedForDevice(this Node canvas)
    {
        canvas.Add(new OrientationCanvasScaler(Scales));
        return canvas;
    }

    public static Node OverCamera(this Node canvas)
    {
        canvas.Layer = Layers.ByName(CameraLayer);
        return canvas;
    }

    /// <summary>The part of the canvas free of corners and cut-outs.</summary>
    public static Node Safe(this Node canvas)
    {
        var node = canvas.Child("Safe Area");
        node.Rect.Fill();
        node.Add(new SetSafeArea());
        return node;
    }
}
