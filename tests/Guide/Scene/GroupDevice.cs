using System.Collections.Concurrent;
using System.Reflection;
using System.Runtime.Loader;

namespace Lumavo.Tests.Scene;

/// <summary>A whole program that shows one film in AR, on a device of a group. What it sends waits in its outbox.</summary>
public sealed class GroupDevice : SceneTest, ITourTransport
{
    private readonly Queue<string> outbox = [];
    private readonly StationRecord station = new() { stationID = "cinema", active = true };

    public GroupDevice(string id, bool isGuide) : base(settings => settings.useMultipeerGuideSync = true)
    {
        PeerId = id;
        UserManager.CurrentPersona = isGuide ? new Guide() : new Guest();
        MultipeerManager.Instance!.transport = this;
        var scene = new SceneRecord { sceneID = "films", active = true };
        scene.objects.Add(new() { objectID = "rope", videoPath = "videos/rope-film", allowFullscreenPlayback = true });
        station.scenes.Add(scene);
        Global.databaseManager.stations.Add(station);
        Global.databaseManager.scenes.Add(scene);
        Global.arCalibrationManager.IsAREnabled = true;
    }

    public string PeerId { get; }

    public bool IsRunning => true;

    public bool IsFull => false;

    public bool IsPlaying => Video.GetVideoPlayer().IsPlaying;

    public double Time => Video.GetVideoPlayer().Time;

    public bool IsFullscreen => Global.fullscreenMediaViewController.isVisible;

    public int Peers => MultipeerManager.Instance!.GetCalibratedPeerCount();

    private static VideoPrefabBehaviour Video => Scenes.currentARSceneGO!.Find<VideoPrefabBehaviour>(includeInactive: true)!;

    /// <summary>The next command under way to the others; none when there is nothing to send.</summary>
    public string? Post => outbox.TryDequeue(out string? command) ? command : null;

    public void Start() { }

    public void Stop() { }

    public void Send(string command, string toPeer, bool reliably) => outbox.Enqueue(command);

    /// <summary>What comes meanwhile is lost.</summary>
    public bool IsCutOff { get; set; }

    public void Take(string command, string from, bool isGuide)
    {
        if (!IsCutOff) MultipeerManager.Instance!.Receive(command, new(from, isGuide));
    }

    public void AskForMedia() => MultipeerManager.Instance!.SendSyncedCommand(TourCommandType.askForGuideMediaState, default, dontRunOnSelf: true);

    public void Step(double seconds) => Host.Step(seconds);

    /// <summary>As if the visitor had found the place, and the way to the scene still lay before them.</summary>
    public void FindPlace()
    {
        Global.guideModeController.isTourStarted = true;
        Choose(station.stationID, station.scenes[0].sceneID);
        Place();
        Global.arCalibrationManager.FakeARCalibration(setObjectsOriginToLowestGroundPlane: false);
    }

    public void ArriveAtFilm() => Scenes.ShowARScene(Scenes.currentARSceneGO, true);

    public void PressPlay() => Video.OnVideoRePlayButton();

    public void Skip(float seconds) => Video.SkipSeconds(seconds);

    public void OpenFullscreen() => Video.EnterFullscreenMode();

    public void CloseFullscreen() => Global.fullscreenMediaViewController.Hide();

    public void LeaveAR() => Global.arCalibrationManager.IsAREnabled = false;
}

/// <summary>A second program in the same process: its own copy of all our assemblies, and so of their state, on a thread of its own.</summary>
public sealed class SecondProgram : IDisposable
{
    private readonly BlockingCollection<Action> orders = [];
    private readonly Thread thread;

    public SecondProgram()
    {
        thread = new(() =>
        {
            foreach (var order in orders.GetConsumingEnumerable()) order();
        });
        thread.Start();
    }

    public dynamic Create(Type type, params object[] arguments)
    {
        object? made = null;
        Do(() => made = Activator.CreateInstance(new Copies().LoadFromAssemblyName(type.Assembly.GetName()).GetType(type.FullName!)!, arguments));
        return made!;
    }

    /// <summary>Waits for the end, so the two programs never run at the same time.</summary>
    public void Do(Action work)
    {
        var done = new TaskCompletionSource();
        orders.Add(() =>
        {
            try
            {
                work();
                done.SetResult();
            }
            catch (Exception error)
            {
                done.SetException(error);
            }
        });
        done.Task.GetAwaiter().GetResult();
    }

    public void Dispose()
    {
        orders.CompleteAdding();
        thread.Join();
    }

    private sealed class Copies : AssemblyLoadContext
    {
        protected override Assembly? Load(AssemblyName name) =>
            name.Name!.StartsWith("Lumavo.", StringComparison.Ordinal) ? LoadFromAssemblyPath(Path.Combine(AppContext.BaseDirectory, name.Name + ".dll")) : null;
    }
}
