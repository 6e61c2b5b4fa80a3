/*
 * Stores anchors as JSON files named by their id and finds them again, in this session or a later
 * one. Find looks first among the anchors that came with the place, then reads a file and lets
 * Check judge it. Each reason for refusal is thrown as a FormatException, so that one catch in
 * Find logs it and answers null.
 */
using System.Globalization;
using System.Numerics;
using Lumavo.Engine;
using Lumavo.Simulation.Town;
using Newtonsoft.Json;

namespace Lumavo.Simulation.Phone;

/// <summary>Anchors that outlive a session: one file each, for all copies of the program, beside those that came with the place.</summary>
internal sealed class KeptAnchors(TownModel town, SimulationSettings settings)
{
    private const string DayFormat = "yyyy-MM-dd";

    /// <summary>
    /// The folder's name without its path, so an anchor is still known when the place lies
    /// elsewhere on the disk.
    /// </summary>
    private readonly string place = Path.GetFileName(town.Place.Folder);

    private sealed record Entry(string Id, string Place, Vector3 Position, Quaternion Rotation, string? LastDay);

    /// <summary>Answers the new anchor's id; none when it can't be stored.</summary>
    public string? Keep(Pose spot, int days)
    {
        var id = Guid.NewGuid().ToString("N");
        // Counted in UTC days: with 1 the anchor holds until the end of tomorrow. The invariant
        // culture keeps the text readable for Check under any language.
        var lastDay = Clock.UtcNow.AddDays(days).ToString(DayFormat, CultureInfo.InvariantCulture);
        try
        {
            Files.Write(FileOf(id), Json.Write(new Entry(id, place, spot.Position, spot.Rotation, lastDay), indented: true));
            return id;
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"The anchor can't be kept: {fault.Message}");
            return null;
        }
    }

    /// <summary>Where the anchor stands in this place; none, and why in the log, when it can't be found here.</summary>
    public Pose? Find(string id)
    {
        // Shipped anchors have no last day. Their height counts from the terrain, while a kept one
        // has its full position in the file.
        if (town.Place.Anchors.FirstOrDefault(anchor => anchor.Id == id) is { } shipped)
            return new Pose(shipped.At.Up(town.Terrain.Height(shipped.At) + shipped.Height), Angles.ToRotation(0, shipped.Heading, 0));
        try
        {
            // The id becomes part of a path, so this stands before the first use of FileOf.
            if (!Files.IsPlainName(id)) throw new FormatException("that is no anchor's id");
            if (!File.Exists(FileOf(id))) throw new FormatException("nobody has left it");
            return Check(Json.Read<Entry>(File.ReadAllText(FileOf(id))));
        }
        catch (Exception fault) when (fault is FormatException or IOException or UnauthorizedAccessException or JsonException)
        {
            Log.Warning($"The anchor \"{id}\" can't be found: {fault.Message}.");
            return null;
        }
    }

    private Pose Check(Entry? entry)
    {
        // A rotation near zero can't be normalised to a direction. One of length 0.9 passes and is
        // brought to 1 at the end.
        if (entry is null || !float.IsFinite(entry.Position.Length()) || !float.IsFinite(entry.Rotation.Length()) || entry.Rotation.Length() < 0.5f)
            throw new FormatException("its file makes no sense");
        if (entry.Place != place) throw new FormatException($"it stands in another place, {entry.Place}");
        // A missing day is null, which doesn't parse and so ends here too.
        if (!DateTime.TryParseExact(entry.LastDay, DayFormat, CultureInfo.InvariantCulture, DateTimeStyles.None, out var lastDay))
            throw new FormatException("its file doesn't say until which day it holds");
        // The last day itself still counts, as only the dates are compared.
        if (lastDay < Clock.UtcNow.Date) throw new FormatException($"its last day was {entry.LastDay}");
        return new Pose(entry.Position, Quaternion.Normalize(entry.Rotation));
    }

    private string FileOf(string id) => Path.Combine(settings.AnchorFolder, id + ".json");
}
