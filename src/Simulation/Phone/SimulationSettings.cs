using Lumavo.Engine;

namespace Lumavo.Simulation.Phone;

/// <summary>What the simulation panel can change, and where the place keeps things.</summary>
public sealed class SimulationSettings
{
    /// <summary>Holds the anchors that visitors have left; several copies of the program may share it.</summary>
    public string AnchorFolder { get; set; } = Path.Combine(Files.DataFolder, "anchors");

    /// <summary>Whether anchors are kept and found, and houses recognised.</summary>
    public ServiceManner Services { get; set; }

    /// <summary>Hour of the day in the place; none follows the program's clock.</summary>
    public float? Hour { get; set; }

    /// <summary>What time it is on earth when the place has that hour; none leaves the program's clock alone.</summary>
    public DateTime? MomentAt(double longitude) => Hour is { } hour ? Clock.UtcNow.Date.AddHours(hour - longitude / 15) : null;

    /// <summary>None switches lamps by the light.</summary>
    public bool? Lamps { get; set; }

    /// <summary>The camera's sense of place slowly goes astray.</summary>
    public bool Drift { get; set; }

    /// <summary>After tracking was lost, the session's space has jumped a little.</summary>
    public bool JumpsAfterLoss { get; set; }

    /// <summary>The best accuracy of the location service in metres; none takes the place's own.</summary>
    public float? BestAccuracy { get; set; }

    /// <summary>No satellites.</summary>
    public bool NoSignal { get; set; }

    /// <summary>A hand lies over the camera.</summary>
    public bool Covered { get; set; }

    /// <summary>The phone hangs at the visitor's side.</summary>
    public bool Hangs { get; set; }
}
