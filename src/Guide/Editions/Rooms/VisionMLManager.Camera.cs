using System.Globalization;
using System.Text;

// By what the camera recognises: its results are believed when they last.
public sealed partial class VisionMLManager
{
    private const float SteepestLook = 40;
    private const int FilteredResults = 3;

    /// <summary>The hall is too large to be seen at once.</summary>
    private static readonly string[] HallParts = ["K13back", "K13left", "K13right", "K13middle", "K13eingang"];

    private readonly StringBuilder debugText = new();

    /// <summary>The station of the room that the camera sees, and the one that was chosen last.</summary>
    private string mainStationCandidate = Entrance, currentStationID = Entrance;

    private Sighting currentCandidateFirstAppearance, currentCandidateLastAppearance, nextCandidateFirstAppearance, previousCandidateFirstAppearance;

    /// <summary>A room without a story has nothing to offer.</summary>
    private bool candidateHasStory;

    /// <summary>In force for the latest accepted result.</summary>
    private float mainStationSecondsAboveThreshold;

    private readonly record struct Sighting(string? Room, double Time);

    private readonly record struct Result(string Room, float Confidence, string Said);

    /// <summary>Takes "No match", or labels with confidences, the surest first: "K13left,0.82;K04,0.12".</summary>
    public void ClassificationResult(string message)
    {
        if (PlaceCamera.Current is { } camera && camera.Node.WorldAngles.X > SteepestLook) return;
        if (message == ImageClassifier.Nothing)
        {
            ShowPreview(false);
            return;
        }
        if (Read(message) is not { } results)
        {
            Log.Warning($"The camera's answer makes no sense: \"{message}\"");
            return;
        }
        if (filterResults) results = FilterResults(results);
        debugText.Clear().Append("Debug info:\n");
        for (int i = 0; i < results.Count; i++)
        {
            var result = results[i];
            if (i == 0)
            {
                result = result with { Room = WholeRoom(result.Room) };
                if (!Consider(result)) continue;
            }
            debugText.Append(result.Room).Append(" (").Append(result.Said).Append(")\n");
        }
        ShowPreview(candidateHasStory);
        ShowResults(debugText.ToString());
    }

    /// <summary>None when a part isn't a label with something behind its comma.</summary>
    private static List<Result>? Read(string message)
    {
        var results = new List<Result>();
        foreach (string entry in message.Split(';'))
        {
            if (entry.Split(',') is not [{ Length: > 0 } room, var said]) return null;
            results.Add(new(room, float.TryParse(said, NumberStyles.Float, CultureInfo.InvariantCulture, out float number) ? number : -1, said));
        }
        return results;
    }

    private static string WholeRoom(string room) => HallParts.Aggregate(room, (text, part) => text.Replace(part, HallRoom, StringComparison.Ordinal));

    /// <summary>False when it isn't sure enough to count at all.</summary>
    private bool Consider(Result result)
    {
        var (least, seconds) = (confidenceThreshold, secondsAboveThreshold);
        foreach (var entry in stations)
            if (entry.key == result.Room) (least, seconds) = (entry.minimumConfidence, entry.secondsAboveConfidenceThreshold);
        mainStationSecondsAboveThreshold = seconds;
        if (result.Confidence < least) return false;

        var seen = new Sighting(result.Room, Clock.Time);
        if (currentCandidateFirstAppearance.Room is null)
        {
            currentCandidateFirstAppearance = currentCandidateLastAppearance = previousCandidateFirstAppearance = seen;
            return true;
        }
        if (seen.Room == currentCandidateFirstAppearance.Room) currentCandidateLastAppearance = seen;
        else FollowNext(seen);
        TakeCandidate(currentCandidateFirstAppearance.Room);
        return true;
    }

    /// <summary>Another room has to be seen for a while. One that was only covered for a moment comes back with its old time.</summary>
    private void FollowNext(Sighting seen)
    {
        if (nextCandidateFirstAppearance.Room != seen.Room)
        {
            nextCandidateFirstAppearance = seen;
            Log.Info("Setting next candidate to " + seen.Room);
        }
        if (Clock.Time - nextCandidateFirstAppearance.Time <= mainStationSecondsAboveThreshold) return;
        if (nextCandidateFirstAppearance.Room == previousCandidateFirstAppearance.Room)
        {
            currentCandidateFirstAppearance = previousCandidateFirstAppearance;
            return;
        }
        previousCandidateFirstAppearance = currentCandidateFirstAppearance;
        Log.Info("Next candidate replacing current");
        currentCandidateFirstAppearance = currentCandidateLastAppearance = nextCandidateFirstAppearance;
    }

    private void TakeCandidate(string? room)
    {
        candidateHasStory = false;
        foreach (var entry in stations)
        {
            if (entry.key != room) continue;
            mainStationCandidate = entry.value;
            ShowRoom(WholeRoom(entry.key), entry.preview);
            candidateHasStory = Find(entry.value) is not null;
        }
    }

    /// <summary>Of three results, those go that the surer knowledge of another room outdoes.</summary>
    private List<Result> FilterResults(List<Result> results)
    {
        if (results.Count != FilteredResults) return results;
        ShowBeforeFiltering(results);
        var (first, second, third) = (results[0], results[1], results[2]);
        if (stations.Find(entry => entry.key == third.Room) is not { } thirdEntry) return results;
        bool dropsFirst = IsIgnored(first.Room, thirdEntry), dropsSecond = IsIgnored(second.Room, thirdEntry);
        if (dropsFirst && dropsSecond) return [third];
        if (dropsSecond) return [first, third];
        if (dropsFirst) return [second, third];
        return stations.Find(entry => entry.key == second.Room) is { } secondEntry && IsIgnored(first.Room, secondEntry) ? [second, third] : results;
    }

    private static bool IsIgnored(string room, kvStationID by) =>
        by.roomsToIgnore.EndsWith(room, StringComparison.Ordinal) || by.roomsToIgnore.Contains(room + ",", StringComparison.Ordinal);
}
