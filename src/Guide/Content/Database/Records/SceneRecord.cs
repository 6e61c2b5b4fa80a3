using System.Collections.ObjectModel;
using System.Globalization;
using System.Numerics;
using System.Runtime.Serialization;

namespace Lumavo.General.Database.Records;

/// <summary>What is shown in AR at a station at one time. Two of them are equal when their ids are.</summary>
public sealed partial class SceneRecord : ICloneable, IEquatable<SceneRecord>
{
    private const string StoredDate = "yyyy/MM/dd";

    public int Version = 1;
    public string sceneID = "";
    public bool active;
    public double latitude, longitude;
    public string locationTerm = "";

    /// <summary>Pose relative to the station's origin, in metres and degrees.</summary>
    public float originRelX, originRelY, originRelZ;
    public float orientationX, orientationY, orientationZ;

    /// <summary>Where the guiding line leads, seen from the scene.</summary>
    public float navigationTargetX, navigationTargetY, navigationTargetZ;

    /// <summary>The place was typed in, so moving the scene doesn't change it.</summary>
    public bool locationWasSetManually;

    /// <summary>Stays when the next scene starts.</summary>
    public bool keepVisible;

    public float showSceneDistance;
    public ObservableCollection<SceneObjectRecord> objects = [];
    public CameraAdjustment cameraAdjustment = new();
    public string titleTerm = "", descriptionTerm = "";

    /// <summary>"yyyy/MM/dd" or empty.</summary>
    public string datetime = "";

    public LocalizedAssets audioFiles = new();
    public string homeModeThumbnail = "";

    /// <summary>People in the camera picture hide the content behind them.</summary>
    public bool useHumanSegmentation = true;

    public bool useVedirMode = true;
    public bool indoorShadows;
    public bool shadowsEnabled = true;
    public bool hasPossibleDangers;
    public bool autoPlayAudio;

    /// <summary>In MiB, measured when the scene was last placed in the editor.</summary>
    public int memoryUsageWhenPlacing;

    private bool isBeingRead;

    public SceneRecord() => objects.CollectionChanged += (_, _) => TellObjectsChanged();

    public void SetPosition(Vector3 position) => (originRelX, originRelY, originRelZ) = (position.X, position.Y, position.Z);

    public void SetOrientation(Quaternion orientation)
    {
        var degrees = Angles.From(orientation);
        (orientationX, orientationY, orientationZ) = (degrees.X, degrees.Y, degrees.Z);
    }

    /// <summary>What visitors know it by, for labels that follow the language. A scene without a name of its own is called like its place.</summary>
    public string GetTitleOrTerm()
    {
        if (Localisation.Translate(titleTerm) != "") return titleTerm;
        string title = Localisation.TranslateIntoAny(titleTerm);
        return title != "" ? title : Global.Instance.contentManager.currentStation?.GetTitle() ?? "";
    }

    /// <summary>Whether the same things stand in the same places.</summary>
    internal bool HasThingsOf(SceneRecord other) => DatabaseText.AreSame(ThingsOf(this), ThingsOf(other));

    private static object ThingsOf(SceneRecord scene) => new
    {
        scene.originRelX, scene.originRelY, scene.originRelZ, scene.orientationX, scene.orientationY, scene.orientationZ,
        scene.navigationTargetX, scene.navigationTargetY, scene.navigationTargetZ, scene.objects,
    };

    /// <summary>The date as the visitor's language writes it; as stored when it is none.</summary>
    public string FormatDatetime() => Day?.ToString("d", Global.GetCultureForCurrentLanguage()) ?? datetime;

    internal DateOnly? Day
    {
        get => DateOnly.TryParseExact(datetime, StoredDate, CultureInfo.InvariantCulture, DateTimeStyles.None, out var day) ? day : null;
        set => datetime = value?.ToString(StoredDate, CultureInfo.InvariantCulture) ?? "";
    }

    /// <summary>The address of the audio guide in the visitor's language, or none.</summary>
    public string? GetVoice() => audioFiles.GetAssetPath(Localisation.CurrentCode) is { Length: > 0 } address ? address : null;

    public bool Equals(SceneRecord? other) => other is not null && other.sceneID == sceneID;

    public override bool Equals(object? other) => Equals(other as SceneRecord);

    public override int GetHashCode() =>
        int.TryParse(sceneID, NumberStyles.Integer, CultureInfo.InvariantCulture, out int number) ? number : 0;

    public override string ToString() => sceneID;

    /// <summary>Shares its lists and records with this one.</summary>
    public object Clone() => MemberwiseClone();

    [OnDeserializing]
    private void BeginReading(StreamingContext context) => isBeingRead = true;

    [OnDeserialized]
    private void EndReading(StreamingContext context) => isBeingRead = false;

    private void TellObjectsChanged()
    {
        // A scene that is being read belongs to no database yet, and reading happens on a worker.
        if (!isBeingRead && Global.isInstantiated) Global.Instance.databaseManager.OnSceneObjectsChanged.Raise(this, objects);
    }
}
