using Lumavo.Engine;
using Lumavo.General;

namespace Lumavo.Bench;

/// <summary>An edition's main scene past its introduction, with a folder of its own that goes when it ends.</summary>
public sealed class DemoGuide : IDisposable
{
    public string Folder { get; } = Directory.CreateTempSubdirectory("lumavo-bench-").FullName;

    /// <param name="surround">Puts a place round the device before the guide begins.</param>
    public DemoGuide(HostMode mode = HostMode.Headless, Action? surround = null, string name = "demo")
    {
        Host.Reset();
        Host.Start(new() { Mode = mode, DataFolder = Path.Combine(Folder, "device") });
        Permissions.Set(DevicePermission.Location, PermissionState.Granted);
        surround?.Invoke();
        var edition = Edition.Load(name);
        // The introduction's film would be measured too.
        edition.Configuration.showOnboardingAtStart = false;
        MainScene.Define(edition);
        Scenes.Load(SceneLoadingHelpers.sceneNameMain);
    }

    public void Dispose()
    {
        Host.Reset();
        Directory.Delete(Folder, recursive: true);
    }
}
