namespace Lumavo.General;

/// <summary>Tells how far a station is, each time that this reads differently; nothing while nobody knows.</summary>
public sealed class PoiDistanceDisplayComponent(StationRecord station, Func<double, string> describe) : Component
{
    private const double Fresh = 0.25;

    private double told = double.NegativeInfinity;
    private string? last;

    public event Action<string>? onDistanceChanged;

    protected override void OnEnabled() => Tell();

    protected override void OnUpdate()
    {
        if (Clock.Time - told >= Fresh) Tell();
    }

    private void Tell()
    {
        told = Clock.Time;
        string text = WayThere.To(station, describe);
        if (text == last) return;
        last = text;
        onDistanceChanged.Raise(text);
    }
}
