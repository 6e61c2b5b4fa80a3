/*
 * Turns scene records into nodes and loads their content. PlaceScene makes the inactive scene node
 * and hands it out at once, while LoadContent starts the voice and the objects side by side and
 * sums up their results. Each object goes through Add to the method for its kind, which copies a
 * template, initialises its behaviour and answers with a PlacedObject. The scene node may be
 * destroyed during any wait, so code that goes on afterwards has to check that it still exists.
 * Loaded assets are held until a token ends, or given back at once if they can't be used.
 */
using System.Numerics;

namespace Lumavo.AR;

/// <summary>One object of a scene and how it went; without a node, there is nothing to see.</summary>
public readonly record struct PlacedObject(Node? Node, DownloadStatus Status)
{
    /// <summary>
    /// Counts as a failure, so an object answered with this keeps its scene from full success,
    /// unless its address turns out to be gone.
    /// </summary>
    public static readonly PlacedObject None = new(null, DownloadStatus.Failure);
}

/// <summary>Makes nodes of a scene's records. Nothing here shows the scene.</summary>
public sealed class SceneBuilder(ARSceneManager scenes)
{
    /// <summary>
    /// Seconds that the additional scripts of a ready-made object get, all together, before the
    /// object counts as failed.
    /// </summary>
    private const double BundlePatience = 5;

    /// <summary>What objects of each kind are made from.</summary>
    public Template vistaPrefab = SceneTemplates.Picture, videoPrefab = SceneTemplates.Video, videoLoopPrefab = SceneTemplates.LoopingVideo;

    /// <summary>The scene built last should have a voice, but it couldn't be loaded.</summary>
    public bool IsVoiceMissing { get; private set; }

    /// <summary>
    /// Makes the scene's node, inactive, and begins to load everything that belongs to it. Answers when all has arrived or
    /// failed. Destroying the node is enough to give up; its voice is kept at hand as long as <paramref name="life"/> lasts.
    /// </summary>
    public Task<DownloadStatus> PlaceScene(
        SceneRecord sceneRecord, Vector3 pos, Quaternion rot, CancellationToken life,
        out Node sceneGO, Action<float>? onProgressUpdated = null)
    {
        // This method isn't async, as it has an out parameter: the caller holds the node while
        // loading still goes on, and can destroy it to give up.
        sceneGO = new Node(sceneRecord.sceneID) { Tag = ARSceneManager.SceneTag, Layer = Layers.ByName(ARSceneManager.SceneLayer), Active = false };
        sceneGO.SetParent(Global.Instance.objectsOrigin, keepWorldPose: false);
        (sceneGO.LocalPosition, sceneGO.LocalRotation) = (pos, rot);
        if (EditToolbar.IsShown() && Global.Instance.objectManipulation.shouldSelectScene) scenes.AddSceneOriginBoxToScene(sceneGO);
        var target = new Vector3(sceneRecord.navigationTargetX, sceneRecord.navigationTargetY, sceneRecord.navigationTargetZ);
        scenes.AddNavigationTargetObjectToScene(sceneGO, target, visible: EditToolbar.IsShown());
        // Must come before LoadContent, which starts the voice's loading and may set this again.
        IsVoiceMissing = false;
        return LoadContent(sceneRecord, sceneGO, new SceneProgress(onProgressUpdated), life);
    }

    /// <summary>Builds one object into its scene, as its kind asks for.</summary>
    public Task<PlacedObject> Add(SceneObjectRecord record, Node sceneGO, Action<float>? onProgress = null) =>
        ObjectKind.InScene(record)?.Build!(this, record, sceneGO, onProgress) ?? Task.FromResult(PlacedObject.None);

    /// <summary>
    /// Starts all loads without waiting for each, then waits for them together. Each real load is
    /// wrapped in Watch, so one that throws becomes a Failure here instead of ending the whole
    /// wait.
    /// </summary>
    private async Task<DownloadStatus> LoadContent(SceneRecord scene, Node sceneGO, SceneProgress progress, CancellationToken life)
    {
        var loads = new List<Task<DownloadStatus>>();
        LogScene($"Preloading audio for scene {scene.sceneID}");
        string? audio = scene.audioFiles.GetAssetPath(Localisation.CurrentCode);
        if (!string.IsNullOrWhiteSpace(audio)) loads.Add(Watch(audio, PreloadSceneAudio(audio, life, progress.Of(audio))));

        LogScene($"Preloading objects for scene {scene.sceneID}");
        // Goes over a copy, because the loop waits between objects and the record's list could
        // change meanwhile.
        foreach (var record in scene.objects.ToArray())
        {
            await Clock.Breathe();
            // The scene may have been destroyed during the wait. Loads already begun are not
            // awaited any more; Watch still logs their faults.
            if (!sceneGO.Exists()) return DownloadStatus.Failure;
            // A mere sound has no place in the scene.
            if (ObjectKind.InScene(record)?.AddressOf(record) is { } address) loads.Add(Watch(address, Build(record, address, sceneGO, progress.Of(address))));
            else loads.Add(Task.FromResult(DownloadStatus.Success));
        }

        var results = await Task.WhenAll(loads);
        // Reports 1 whatever happened, since a failed load may have left its share below that.
        progress.Finish();
        // With nothing to load, All holds for the empty list and the scene is a Success. Success,
        // Failure, Success gives PartialSuccess, and so does a lone sound, which counts as
        // Success, beside objects that all failed.
        if (results.All(result => result == DownloadStatus.Success)) return DownloadStatus.Success;
        return results.Contains(DownloadStatus.Success) ? DownloadStatus.PartialSuccess : DownloadStatus.Failure;
    }

    /// <summary>What was deleted leaves no gap.</summary>
    private async Task<DownloadStatus> Build(SceneObjectRecord record, string address, Node sceneGO, Action<float>? onProgress)
    {
        var placed = await Add(record, sceneGO, onProgress);
        // Only a failed object whose address is known to be gone is taken out and counted as
        // Success. Any other failure keeps its status, and its node if it has one.
        if (placed.Status == DownloadStatus.Success || !UploadDownloadManager.IsGone(address)) return placed.Status;
        if (placed.Node.Exists()) placed.Node!.DestroyNow();
        return DownloadStatus.Success;
    }

    /// <summary>A fault in one object must not keep the others away.</summary>
    private static async Task<DownloadStatus> Watch(string address, Task<DownloadStatus> load)
    {
        // Stays Failure if the load throws, because the assignment below is then never reached.
        var status = DownloadStatus.Failure;
        try { status = await load; }
        catch (Exception error) { Log.Exception(error); }
        LogScene($"{(status == DownloadStatus.Success ? "Loaded" : "Failed to load")} {address}");
        if (status != DownloadStatus.Success) UploadDownloadManager.TellIfMissing(address).Forget();
        return status;
    }

    /// <summary>The audio guide finds the clip at hand for as long as the scene is there.</summary>
    private async Task<DownloadStatus> PreloadSceneAudio(string audioFilePath, CancellationToken scene, Action<float>? onProgress)
    {
        var loaded = await UploadDownloadManager.LoadAsset<AudioClip>(audioFilePath, onProgress);
        // The token gives the clip back when it is cancelled. If that happened during loading,
        // Register calls GiveBack at once, so a late clip isn't kept. A scene already given up
        // doesn't touch the flag, which speaks for the scene built last.
        if (loaded.Result is { } sound) scene.Register(sound.GiveBack);
        else if (!scene.IsCancellationRequested) IsVoiceMissing = true;
        // A clip that is gone doesn't count against the scene's status, though IsVoiceMissing has
        // been set above.
        return loaded.Result == null && !UploadDownloadManager.IsGone(audioFilePath) ? DownloadStatus.Failure : DownloadStatus.Success;
    }

    internal async Task<PlacedObject> AddVistaToScene(SceneObjectRecord objectRecord, Node sceneGO, Action<float>? onProgress = null)
    {
        var node = AddCopy(vistaPrefab, objectRecord, sceneGO);
        if (node.Get<VistaPrefabBehaviour>() is not { } picture) return Miss(vistaPrefab, nameof(VistaPrefabBehaviour), onProgress);
        var placed = await Initialize(picture, objectRecord, node, onProgress);
        // The node can be destroyed while the picture initialises. Pictures with cut-out
        // transparency are left out of the sorting.
        if (!objectRecord.cutoutTransparency && node.Exists()) scenes.SortByDistance(picture);
        return placed;
    }

    internal async Task<PlacedObject> AddVideoToScene(SceneObjectRecord objectRecord, Node sceneGO, Action<float>? onProgress = null)
    {
        // Written into the record itself, so it outlasts this build. A path without the marker
        // leaves the flag as it was, and upper and lower case matter.
        if (objectRecord.videoPath.Contains(SceneObjectRecord.LoopingVideos, StringComparison.Ordinal)) objectRecord.isLooping = true;
        var template = objectRecord.isLooping ? videoLoopPrefab : videoPrefab;
        var node = AddCopy(template, objectRecord, sceneGO);
        if (node.Find<AbstractSceneObjectBehaviour>(includeInactive: true) is { } video) return await Initialize(video, objectRecord, node, onProgress);
        return Miss(template, nameof(AbstractSceneObjectBehaviour), onProgress);
    }

    /// <summary>A ready-made object. Its own scripts have a little time to get ready.</summary>
    internal async Task<PlacedObject> AddPrefabToScene(SceneObjectRecord objectRecord, Node sceneGO, Action<float>? onProgress = null)
    {
        if (await LoadTemplate<Template>(objectRecord.prefabPath, "prefab", sceneGO, onProgress) is not { } loaded) return PlacedObject.None;
        var node = AddCopy(loaded.sceneNode!, objectRecord, sceneGO);
        var scripts = node.FindAll<AbstractSceneObjectBehaviour>(includeInactive: true);
        // Takes the exact type only. A derived script stays in the list and is initialised with
        // the others; if there is no exact one, it is added.
        var main = scripts.OfType<ObjectPrefabBehaviour>().FirstOrDefault(script => script.GetType() == typeof(ObjectPrefabBehaviour));
        if (main == null) main = node.Add(new ObjectPrefabBehaviour());
        else scripts.Remove(main);
        // Registered before the waits below, so the asset is given back when Alive ends, however
        // those waits turn out.
        main.Alive.Register(loaded.GiveBack);
        MarkAsObject(node);

        // Runs to its end before the other scripts start, and outside their time limit. Its result
        // isn't read: the status comes from the others.
        await main.Initialize(objectRecord, onProgress);
        if (scripts.Count == 0) return new(node, DownloadStatus.Success);

        var ready = Task.WhenAll(scripts.Select(script => script.Initialize(objectRecord, onProgress)).ToArray());
        // Running out of time doesn't stop the scripts. They go on, and the node stays in the
        // scene although the answer is Failure.
        if (await Task.WhenAny(ready, Clock.Delay(BundlePatience)) != ready)
        {
            if (!node.Exists()) return PlacedObject.None;
            LogFault($"Error: Timed out waiting for {objectRecord.prefabPath}'s AbstractSceneObjectBehaviours to initialize in a timely manner");
            return new(node, DownloadStatus.Failure);
        }
        // The task has already ended here; awaiting it fetches the results, or throws a script's
        // exception on to the caller.
        bool hasFailed = (await ready).Contains(AbstractSceneObjectBehaviour.Results.Failure);
        return new(node, hasFailed ? DownloadStatus.Failure : DownloadStatus.Success);
    }

    internal async Task<PlacedObject> AddGltfModelToScene(SceneObjectRecord objectRecord, Node sceneGO, Action<float>? onProgress = null)
    {
        if (await LoadTemplate<GltfModelType>(objectRecord.gltfPath, "Gltf Model", sceneGO, onProgress) is not { } loaded) return PlacedObject.None;
        var node = AddCopy(loaded.sceneNode!, objectRecord, sceneGO);
        var model = node.Add(new ObjectPrefabBehaviour());
        // The copy depends on the loaded model, which is therefore given back only when the
        // behaviour's Alive ends.
        model.Alive.Register(loaded.GiveBack);
        MarkAsObject(node);
        return await Initialize(model, objectRecord, node, onProgress);
    }

    /// <summary>Gives an object that has no collider one around each of its shapes, so that an author can tap it.</summary>
    public static void AddAdminColliders(Node? node)
    {
        // One solid collider outside the close-up layer is enough to leave the whole object alone;
        // triggers don't count.
        if (!node.Exists() || node.FindAll<Collider>().Exists(known => !known.IsTrigger && known.Node.Layer != Layers.ByName(CloseUps.LayerName))) return;
        // The type pattern is tested as a whole, so the check for an existing collider holds for
        // both kinds of renderer. Each new box gets a mark beside it, by which
        // RemoveAdminColliders tells it from the object's own colliders.
        foreach (var shape in node.FindAll<Renderer>())
            if (shape is MeshRenderer or SpriteRenderer && shape.Node.Get<Collider>() == null) shape.Node.Add(new AdminCollider(shape.Node.Add(new BoxCollider())));
    }

    /// <summary>Visitors' taps go through them again.</summary>
    public static void RemoveAdminColliders(Node below)
    {
        foreach (var mark in below.FindAll<AdminCollider>(includeInactive: true)) mark.Remove();
    }

    /// <summary>
    /// Remembers the one box it was added for, so that removal leaves other colliders on the node
    /// in place.
    /// </summary>
    private sealed class AdminCollider(Collider box) : Component
    {
        public void Remove()
        {
            box.DestroyNow();
            DestroyNow();
        }
    }

    private static async Task<PlacedObject> Initialize(AbstractSceneObjectBehaviour behaviour, SceneObjectRecord record, Node node, Action<float>? onProgress)
    {
        var result = await behaviour.Initialize(record, onProgress);
        // Sent after a failure too, so that a failed object doesn't hold back the scene's mean.
        onProgress?.Invoke(1);
        return new(node, result == AbstractSceneObjectBehaviour.Results.Success ? DownloadStatus.Success : DownloadStatus.Failure);
    }

    /// <summary>None when the address holds no model, or the scene went while it was under way.</summary>
    private static async Task<AssetDownloadResult?> LoadTemplate<T>(string address, string kind, Node sceneGO, Action<float>? onProgress)
    {
        var loaded = await UploadDownloadManager.LoadAsset<T>(address, onProgress);
        if (!loaded.IsSuccess) LogFault(Logger.Missing($"Can't load {kind} for {address} ({loaded.Status}, {loaded.Error})", address));
        else if (loaded.Result?.sceneNode == null)
        {
            LogFault($"Can't load {address}");
            onProgress?.Invoke(1);
        }
        else if (sceneGO.Exists()) return loaded.Result;
        // Reached on every path that doesn't hand the asset over. On the other one the caller owns
        // it and has to give it back.
        loaded.Result?.GiveBack();
        return null;
    }

    private static PlacedObject Miss(Template template, string part, Action<float>? onProgress)
    {
        LogFault($"Can't find {template.Name}'s {part}");
        onProgress?.Invoke(1);
        return PlacedObject.None;
    }

    /// <summary>
    /// Position, rotation and scale are local to the scene node, so objects move along with it. The
    /// single scale number serves all three axes.
    /// </summary>
    private Node AddCopy(Template template, SceneObjectRecord record, Node sceneGO)
    {
        var node = template.Create(sceneGO, setup: copy =>
        {
            copy.Tag = ARSceneManager.ObjectTag;
            copy.LocalPosition = new(record.sceneRelX, record.sceneRelY, record.sceneRelZ);
            copy.LocalRotation = Angles.ToRotation(record.orientationX, record.orientationY, record.orientationZ);
            copy.LocalScale = new(record.scale);
        });
        node.Name = record.objectID;
        return node;
    }

    private static void MarkAsObject(Node node)
    {
        int layer = Layers.ByName(ARSceneManager.SceneLayer);
        // Inactive parts are passed over and keep their own tag and layer.
        foreach (var part in node.Below(includeInactive: false).Prepend(node)) (part.Tag, part.Layer) = (ARSceneManager.ObjectTag, layer);
    }

    private static void LogScene(string text)
    {
        Logger.LogToConsole(text);
        Logger.LogToUI(Logger.LogType.Scenes, text);
    }

    private static void LogFault(string text) => Logger.LogToUI(Logger.LogType.Logic, text);

    /// <summary>The mean over the addresses asked for so far.</summary>
    private sealed class SceneProgress(Action<float>? listener)
    {
        private readonly Dictionary<string, float> parts = [];

        public Action<float> Of(string address)
        {
            // Objects with the same address share one entry, and asking again doesn't reset it.
            parts.TryAdd(address, 0);
            return share =>
            {
                parts[address] = share;
                // The mean can fall while addresses are still being added: one done and one at 0
                // give 0.5, and with a third at 0 the next report can be 0.33.
                listener?.Invoke(parts.Values.Average());
            };
        }

        public void Finish() => listener?.Invoke(1);
    }
}
