namespace Lumavo.UI;

/// <summary>Messages lie over this only where the screen has no other place for them.</summary>
public sealed class StaysInView : Component, IUiComponent
{
    private static readonly List<StaysInView> all = [];

    static StaysInView() => Host.OnReset(all.Clear);

    protected override void OnEnabled() => all.Add(this);

    protected override void OnDisabled() => all.Remove(this);

    /// <summary>How many pixels of all these lie in that part of the screen.</summary>
    public static float SeenWithin(Rectangle part)
    {
        float seen = 0;
        foreach (var one in all) seen += UIPushAway.AreaOf(one.Node.Rect).SharedWith(part);
        return seen;
    }
}
