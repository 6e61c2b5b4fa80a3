namespace Lumavo.AR;

/// <summary>The camera, its picture and its sense of place, put together anew for every time that AR is switched on.</summary>
public static class ArRig
{
    /// <summary>The visitor's head, with which he walks into things.</summary>
    private const float HeadSize = 0.25f;

    public static readonly Template Template = Template.Of("AR Rig", root =>
    {
        var session = root.Add(new ArSession());
        var origin = root.Child("Session Origin");
        var space = origin.Add(new ArOrigin());

        var eye = origin.Child("AR Camera");
        var camera = eye.Add(new Camera
        {
            IsMain = true,
            LayerMask = ~Layers.Mask("Map", CloseUps.LayerName),
            ThroughOpenings = Layers.Mask(InteractiveRoom.BehindDoorsLayer),
        });
        var manager = eye.Add(new ArCamera());
        var background = eye.Add(new ArBackground());
        var depth = eye.Add(new ArOcclusion());
        eye.Add(new AudioListener());
        eye.Add(new BoxCollider { Size = new(HeadSize), IsTrigger = true, Moves = true });

        root.Add(new ARSetupManager
        {
            arSessionComponent = session,
            arSessionOrigin = space,
            arCamera = camera,
            arCameraManager = manager,
            arCameraBackgroundComponent = background,
            arCameraOcclusion = eye.Add(new ARCameraOcclusion(depth, background)),
            qrFrameCaptureManager = eye.Add(new QRFrameCaptureManager(manager) { Enabled = false }),
            arPointCloudManager = root.Add(new ArPoints { Enabled = false }),
            arTrackedImageManager = root.Add(new ArImages { Template = MarkerHighlightManager.Template }),
            arRaycastManager = root.Add(new ArRaycasts()),
            arAnchorManager = root.Add(new ArAnchors()),
            arPlaneManager = root.Add(new ArPlanes { Enabled = false }),
            arCoreExtensions = root.Add(new ArServices { Enabled = false }),
            arEarthManager = root.Add(new ArEarth()),
        });
        root.Add(new FloorDots());
    });

    /// <summary>For scenes without the guide: a camera that shows the place and knows where it is. Answers the eye.</summary>
    public static Node BuildPlain(Node root, string eyeName = "AR Camera")
    {
        root.Add(new ArSession());
        var origin = root.Child("Session Origin");
        origin.Add(new ArOrigin());
        var eye = origin.Child(eyeName);
        eye.Add(new Camera { IsMain = true });
        eye.Add(new ArCamera());
        eye.Add(new ArBackground());
        return eye;
    }
}
