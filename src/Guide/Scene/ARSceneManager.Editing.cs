using System.Numerics;

namespace Lumavo.AR;

// Authors put things into a scene, carry them, and put them down where they belong.
public sealed partial class ARSceneManager
{
    public const string CloudAnchorTag = "cloudAnchorPrefab";

    /// <summary>Metres ahead of the eye at which things are carried.</summary>
    public const float defaultPickedUpDistance = 3;

    private const long RoomForObject = 100;

    /// <summary>What is in the hand has just been made; given up, it leaves nothing behind.</summary>
    public bool pickedupObjectIsTemporary;

    public SceneObjectRecord? currentlyPickedupObjectRecord;

    private static ObjectManipulation Hand => Global.objectManipulation;

    /// <summary>From now on the node goes where the camera goes, straight ahead.</summary>
    public void PickupObject(Node go, bool keepRotation)
    {
        if (PlaceCamera.Current is not { } camera) return;
        if (Hand.pickedUpObject) Hand.DropAndDeselect();
        Hand.Select(go);
        Hand.InitializePickupState();
        pickedupObjectIsTemporary = false;
        go.SetParent(camera.Node, keepWorldPose: true);
        if (!keepRotation) go.LocalRotation = Quaternion.Identity;
        go.LocalPosition = new(0, 0, defaultPickedUpDistance);
        currentlyPickedupGO = go;
        currentlyPickedupObjectRecord = go.Tag == ObjectTag ? CurrentScene?.objects.FirstOrDefault(record => record.objectID == go.Name) : null;
        go.Get<VistaPrefabBehaviour>()?.SetTransparent();
        go.Find<AbstractSceneObjectBehaviour>()?.OnPickedUp.Raise();
    }

    /// <summary>
    /// Loads a copy of the object, fresh from a list, and puts it into the author's hand. Answers none once the author has
    /// been told what is in the way.
    /// </summary>
    public Task<Node?> DownloadAndPlaceObject(SceneObjectRecord record, Action<float>? onProgress = null) => PositionPrefab(record.AsNew(), temporary: true, onProgress);

    /// <summary>Places the record's object in the current scene and puts it into the author's hand.</summary>
    public async Task<Node?> PositionPrefab(SceneObjectRecord sceneObject, bool temporary, Action<float>? onProgress = null)
    {
        if (WhatIsInTheWay() is { } obstacle)
        {
            Logger.LogToUI(Logger.LogType.Scenes, obstacle);
            return null;
        }
        if (Hand.pickedUpObject && pickedupObjectIsTemporary) Hand.DiscardPickedupObject();
        else Hand.DropAndDeselect();

        var sceneGO = currentARSceneGO;
        var node = await PlaceSceneObject(sceneObject, onProgress);
        // Whoever has gone on to another scene, or put the tools away, has nowhere to put it any more.
        if (!sceneGO.Exists() || !EditToolbar.IsShown())
        {
            node?.Destroy();
            return null;
        }
        if (node is null)
        {
            Logger.LogToConsole($"Can't download object: {sceneObject.objectID}");
            Tell("Popup.Error.DownloadFailed");
            return null;
        }
        PickupObject(node, keepRotation: false);
        (currentlyPickedupObjectRecord, pickedupObjectIsTemporary) = (sceneObject, temporary);
        node.Find<AbstractSceneObjectBehaviour>()?.OnAddedToScene();
        return node;
    }

    /// <summary>Adds the record's object to the current scene's node; none if it can't be had, or has nothing to show.</summary>
    public async Task<Node?> PlaceSceneObject(SceneObjectRecord sceneObject, Action<float>? onProgressUpdated = null)
    {
        if (currentARSceneGO.OrNull() is not { } sceneGO) return null;
        var placed = await Builder.Add(sceneObject, sceneGO, onProgressUpdated);
        if (placed.Status == DownloadStatus.Success) return placed.Node.OrNull();
        placed.Node.OrNull()?.Destroy();
        return null;
    }

    /// <summary>Puts down whatever is in the hand, where it is now, and takes its place into its record.</summary>
    public void DropCurrentGO()
    {
        if (currentlyPickedupGO.OrNull() is not { } held)
        {
            currentlyPickedupGO = null;
            return;
        }
        if (held.Tag == SceneTag) DropZozezizovuDcene(held);
        else DropSceneObject(held);
        currentlyPickedupGO = null;
        held.Find<AbstractSceneObjectBehaviour>()?.OnDropped.Raise();
        Global.databaseManager.KeepEdit();
        Global.poiPanel.Refresh();
    }

    /// <summary>Takes the pose of a node into the record of its scene or object.</summary>
    public void UpdateSceneFromTransform(Node goTransform, SceneRecord? sceneToUpdate, SceneObjectRecord? sceneObjectToUpdate)
    {
        if (sceneToUpdate != null)
        {
            var pose = PoseToStore(goTransform);
            sceneToUpdate.SetPosition(pose.Position);
            sceneToUpdate.SetOrientation(pose.Rotation);
            if (!sceneToUpdate.locationWasSetManually && PlaceOnEarth(goTransform) is { } place)
                (sceneToUpdate.latitude, sceneToUpdate.longitude) = (place.latitude, place.longitude);
        }
        else if (sceneObjectToUpdate != null)
        {
            sceneObjectToUpdate.SetPosition(goTransform.LocalPosition);
            sceneObjectToUpdate.SetOrientation(goTransform.LocalRotation);
            sceneObjectToUpdate.SetScale(goTransform.LocalScale.X);
        }
    }

    private static void DropZozezizovuDcene(Node held)
    {
        held.SetParent(Global.objectsOrigin, keepWorldPose: true);
        EditedThings.Write(held);
        if (Global.databaseManager.scenes.Find(scene => scene.sceneID == held.Name) is not { } scene) return;
        if (Global.contentManager.currentStation is not { } station)
            Logger.LogToUI(Logger.LogType.Logic, "Error: No current station is set, so can't add this scene to it. Please create/select one.");
        else if (!station.scenes.Contains(scene)) Global.databaseManager.AddSceneToStation(scene, station);
    }

    private void DropSceneObject(Node held)
    {
        if (currentARSceneGO.OrNull() is not { } sceneGO)
        {
            Logger.LogToUI(Logger.LogType.Scenes, "not dropping because no object is picked up");
            return;
        }
        held.SetParent(sceneGO, keepWorldPose: true);
        held.Get<VistaPrefabBehaviour>()?.SetOpaque();
        if (currentlyPickedupObjectRecord is { } record && record.objectID == held.Name
            && CurrentScene is { } scene && !scene.objects.Contains(record))
        {
            scene.objects.Add(record);
        }
        EditedThings.Write(held);
    }

    private static Pose PoseToStore(Node scene)
    {
        if (Global.settings.useWorldmapsForCalibration) return scene.WorldPose;
        return Global.settings.useMarkersForCalibration || Calibration.UseCloudAnchors ? new(scene.LocalPosition, scene.LocalRotation) : Pose.Identity;
    }

    /// <summary>The visitor's position, moved by the way from the camera to the node; none before it is known where north is.</summary>
    internal static GeoLocation? PlaceOnEarth(Node node)
    {
        if (PlaceCamera.Current is not { } camera || Global.cameraNorth.Offset is not { } turned) return null;
        var way = node.Position - camera.Node.Position;
        var (sine, cosine) = MathF.SinCos(turned * MathF.PI / 180);
        var place = Global.currentLocationManager.GetCurrentLocation();
        place.AddMeters(way.Z * cosine - way.X * sine, way.X * cosine + way.Z * sine);
        return place;
    }

    /// <summary>Tells the author where they can help. None if a new object has a scene to go to.</summary>
    private string? WhatIsInTheWay()
    {
        if (!Calibration.IsAREnabled) return "Error: Can't position without AR enabled";
        if (string.IsNullOrEmpty(Global.contentManager.currentStation?.stationID)) return "Error: Can't place without current station. Please make sure one is selected.";
        if (!NativeMemoryUsage.IsMemoryAvailable(RoomForObject)) return Tell("Popup.Error.OutOfMemoryObjectsAdded");
        if (string.IsNullOrEmpty(CurrentScene?.sceneID)) return "Error: Can't position Object without an active Scene. Please calibrate first.";
        return currentARSceneGO.Exists() ? null : Tell("Popup.Error.UncalibratedARObjectScene");
    }

    private static string Tell(string message)
    {
        Global.CreatePopup(Global.GetTermTranslationOrTerm("Popup.Error.Title"), Global.GetTermTranslationOrTerm(message), new PromptButton("Button.Okay"), Icon.Warning);
        return message;
    }
}
