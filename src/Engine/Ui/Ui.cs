namespace Lumavo.Engine;

/// <summary>What concerns the whole UI.</summary>
public static class Ui
{
    private static Node? selected;

    static Ui() => Host.OnReset(() =>
    {
        selected = null;
        SelectionChanged = null;
    });

    /// <summary>The control last pressed; none after a press beside all controls.</summary>
    public static Node? Selected
    {
        get => selected.OrNull();
        set
        {
            if (selected == value) return;
            selected = value;
            SelectionChanged.Raise(value);
        }
    }

    public static event Action<Node?>? SelectionChanged;

    /// <summary>Whether the current language runs from right to left.</summary>
    public static bool IsRightToLeft => Localisation.IsRightToLeft;
}
