namespace Lumavo.General;

/// <summary>Keeps a lobby at the host's station and scene: the host tells of every change, the others follow.</summary>
public sealed class StationAndSceneSync : NetworkedComponent
{
    public string testStationId = "053", testSceneId = "099";

    /// <summary>The scene to show once the visitor has found the place of the new station.</summary>
    private string? awaitedScene;

    private static Global Global => Global.Instance;

    private static ContentManager Content => Global.contentManager;

    protected override void OnCreated()
    {
        Messages.Get<OnMultiUserStartedMsg>().AddListener(Init);
        Messages.Get<OnMultiUserStoppedMsg>().AddListener(DeInit);
    }

    protected override void OnStarted()
    {
        Global.arCalibrationManager.OnCalibrationSuccess += ShowAwaitedScene;
        Global.stationVisit.HasLeft += () => awaitedScene = null;
    }

    protected override void OnDestroyed()
    {
        Messages.Get<OnMultiUserStartedMsg>().RemoveListener(Init);
        Messages.Get<OnMultiUserStoppedMsg>().RemoveListener(DeInit);
    }

    public void Init() => Content.OnCurrentSceneChanged += OnStationOrSceneChanged;

    public void DeInit() => Content.OnCurrentSceneChanged -= OnStationOrSceneChanged;

    public void OnStationOrSceneChanged()
    {
        Serializer.Reset();
        Serializer.Add(NetTypes.StationSync);
        Serializer.Add(Content.currentStation?.stationID);
        Serializer.Add(Content.currentScene?.sceneID);
        Serializer.Add(false);
        Send(Serializer.GetBuffer());
    }

    /// <summary>For developers: another station, and its first scene.</summary>
    public static void LoadStation(string stationId) => Global.stationVisit.ChangeStation(stationId).Forget();

    /// <summary>For developers: the scene before or after this one; at either end nothing happens.</summary>
    public static void ChangeScene(bool next)
    {
        if (Content is not { currentStation: { } station, currentScene: { } scene }) return;
        int index = station.scenes.IndexOf(scene) + (next ? 1 : -1);
        if (index >= 0 && index < station.scenes.Count) Global.stationVisit.ShowScene(station.scenes[index].sceneID);
    }

    /// <summary>For developers: as if the host had gone there.</summary>
    public void Test() => Follow(testStationId, testSceneId);

    protected override void OnDataReceived(ReceivedData networkEvent)
    {
        if (!GroupRole.Follows(networkEvent) || Serializer.GetByte() != (byte)NetTypes.StationSync) return;
        string station = Serializer.GetString(), scene = Serializer.GetString();
        // Without anything more it is about two stations, and others read it.
        if (Serializer.GetRemaining() is [0]) Follow(station, scene);
    }

    private void Follow(string stationId, string sceneId)
    {
        if (stationId == Content.currentStation?.stationID)
        {
            if (sceneId != Content.currentScene?.sceneID) Global.stationVisit.ShowScene(sceneId);
            return;
        }
        awaitedScene = Global.databaseManager.stations.Exists(station => station.stationID == stationId) ? sceneId : null;
        Global.stationVisit.ChangeStation(stationId).Forget();
    }

    private void ShowAwaitedScene()
    {
        if (awaitedScene is not { } scene) return;
        awaitedScene = null;
        if (scene != Content.currentScene?.sceneID) Global.stationVisit.ShowScene(scene);
    }
}
