/*
 * Builds a scene in which the harness's messages can be sent by hand. Define registers Build under
 * the scene's name; Build then sets up the camera, the harness and a card whose buttons call the
 * harness's methods. RestartSession loads the active scene again by its name.
 */
namespace Lumavo.General;

// A scene with a camera and five buttons, for whoever builds a host.
public sealed partial class HostMessageTestHarness
{
    public const string SceneName = "Host Test";

    private const float Width = 960, Margin = 48;

    public static void Define() => Scenes.Define(SceneName, Build);

    private static void Build(Scene scene)
    {
        // Not awaited: the scene is built while the visitor still decides.
        Permissions.Ask(DevicePermission.Camera).Forget();
        var camera = scene.Root("Camera");
        camera.Active = false;
        ArRig.BuildPlain(camera);
        var host = scene.Root("Host");
        host.Add(new T { ARcomponents = camera });
        // The session is taken from the camera node, so BuildPlain has to run first. The stone's
        // number goes out as "id" in the harness's JSON messages.
        var harness = host.Add(new HostMessageTestHarness { aRSession = camera.Get<ArSession>(), currentstoneid = 1 });
        scene.Root("Orientation").Add(new DetectDeviceOrientationChange());
        var canvas = scene.Root("UI").Screen("Canvas", CanvasOrder.Views);
        var card = canvas.Safe().Card("Card");
        card.Rect.Pin(0.5f, 0, Width, 100, 0, Margin);
        card.Add(new SizeFitter { Vertical = Fit.Preferred });
        card.Say("Title", "HostTest.Title");
        card.Say("Body", "HostTest.Text", "SecondInkColor");
        host.Add(new AudioListener());
        host.Add(new AudioSource());
        // MicInput looks for the AudioSource on its own node, so both belong on the host node. The
        // caption changes once it plays.
        host.Add(new MicInput { text = card.Say("Caption", "HostTest.NotHearing") });
        card.SecondaryButton("HostTest.AddCounter", harness.OnAddCounterClicked);
        card.SecondaryButton("HostTest.Plain", harness.OnEasyTestClicked);
        card.SecondaryButton("HostTest.Restart", harness.RestartSession);
        card.SecondaryButton("HostTest.Unload", harness.UnloadRuntime);
        card.PrimaryButton("HostTest.Quit", harness.OnQuitClicked);

        var cover = canvas.Child("Cover");
        cover.Rect.Fill();
        cover.Add(new Image { Colour = Theme.Colour(ColorName.ViewBackgroundColor) });
        cover.Active = false;
        // Stays inactive until OnQuitClicked turns it on, shortly before "quit" is sent.
        harness.dummyScreen = cover;
    }
}
