using System.Numerics;
using Newtonsoft.Json;

namespace Lumavo.General;

/// <summary>What an edition knows of its house: which story each room has, and where signs and reference points are.</summary>
internal sealed class HouseFile
{
    private const string FileName = "rooms";

    /// <summary>All positions are metres to the east and to the north of here.</summary>
    [JsonRequired] public Spot origin = new(0, 0);

    /// <summary>The title of the whole exhibition, as it stands on its own sign.</summary>
    public string exhibition = "";

    public List<VisionMLManager.kvStationID> rooms = [];
    public List<ReferencePoint> referencePoints = [];
    public List<SignPlace> signs = [];
    public List<SignPlace> hallwayMarkers = [];

    internal sealed record Spot(double latitude, double longitude);

    /// <summary>Where a room's exit lies in the house; the same exit is part of a station's scene.</summary>
    internal sealed record ReferencePoint(string identifier, float[] at, float heading);

    /// <param name="number">Of the sign, from 1.</param>
    /// <param name="heading">Which way one looks who reads it.</param>
    internal sealed record SignPlace(int number, float[] at, float heading);

    /// <summary>None when there is no such file, or none that makes sense; the log says why.</summary>
    public static HouseFile? Read()
    {
        if (Resources.Load<string>(FileName) is not { } text)
        {
            Log.Warning($"The edition has no {FileName}.json, so no room can be told from another.");
            return null;
        }
        try
        {
            return Json.Read<HouseFile>(text);
        }
        catch (JsonException fault)
        {
            Log.Warning($"{FileName}.json can't be read: {fault.Message}");
            return null;
        }
    }

    public MapPoint Origin => MapPoint.At(origin.latitude, origin.longitude);

    /// <summary>On the floor.</summary>
    public static Vector3 At(float[] place) => place is [var x, var z] ? new(x, 0, z) : Vector3.Zero;
}
