namespace Lumavo.Tests;

/// <summary>Starts editions in their main scene and touches what stands there.</summary>
public abstract class GuideTest : HostTest
{
    protected GuideTest(HostMode mode = HostMode.Headless) : base(new() { Mode = mode, IsDevelopment = true }) { }

    /// <summary>Begins anew with this device in hand.</summary>
    protected void TakeUp(DeviceProfile device) => Restart(new() { Device = device, IsDevelopment = true });

    /// <summary>Reads an edition of tests/editions.</summary>
    protected static Edition Load(string name) => Edition.Load(Path.Combine(Edition.Shared, "../../tests/editions", name));

    /// <summary>Starts an edition of tests/editions in its main scene, without the splash; the map needn't ask for the location.</summary>
    protected static void Begin(string edition) => Begin(Load(edition));

    protected static void Begin(Edition edition)
    {
        LeaveTestRunner();
        Permissions.Set(DevicePermission.Location, PermissionState.Granted);
        MainScene.Define(edition);
        Scenes.Load("Lumavo_Main");
        Host.Run(0.1);
    }

    /// <summary>The same, until the start has come to rest.</summary>
    protected static void Enter(string edition) => Enter(Load(edition));

    protected static void Enter(Edition edition)
    {
        Begin(edition);
        Host.Run(1.3);
    }

    /// <summary>Presses the visible text, or the node of that name, that lies in front.</summary>
    protected static void Touch(string text)
    {
        Host.Run(0.5);
        var nodes = Canvas.All.OrderByDescending(canvas => canvas.SortOrder).SelectMany(canvas => canvas.Node.Below(includeInactive: false));
        var node = nodes.First(node => (node.Name == text || node.Get<TextGraphic>()?.Text == text) && IsSeen(node));
        InputFeed.Press(0, Pointer.ScreenPoint(node));
        Host.Run(0.1);
        InputFeed.Release(0);
        Host.Run(0.5);
    }

    /// <summary>Views that were never shown are there, but transparent.</summary>
    private static bool IsSeen(Node? node) => node is null || node.Get<CanvasGroup>() is not { Alpha: <= 0 } && IsSeen(node.Parent);
}
