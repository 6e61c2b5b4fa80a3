namespace Lumavo.Engine;

/// <summary>
/// Lies open before all else, such as a question of the device's or a list of choices. Escape goes to the latest of them, and
/// nothing behind it hears of the press.
/// </summary>
public sealed class ClosesByEscape(Action close) : Component
{
    private static readonly List<ClosesByEscape> Open = [];

    static ClosesByEscape() => Host.OnReset(Open.Clear);

    /// <summary>False when nothing is open.</summary>
    internal static bool CloseLatest()
    {
        if (Open is not [.., var latest]) return false;
        latest.Close();
        return true;
    }

    protected override void OnEnabled() => Open.Add(this);

    protected override void OnDisabled() => Open.Remove(this);

    private void Close() => close.Raise();
}
