namespace Lumavo.UI.GuideMode;

/// <summary>Pulled down beyond its top and let go, a list asks for news.</summary>
public sealed class PullToRefresh(AbstractOrganizer organizer) : Component, IUiComponent
{
    public const float pullDownThreshold = 210;

    private Node releaseToRefreshHint = null!;
    private bool isPulled, isHeld;

    protected override void OnCreated()
    {
        releaseToRefreshHint = Node.Say("Caption", "Editor.ReleaseToRenew", "ThirdInkColor").Node;
        releaseToRefreshHint.Rect.Pin(0.5f, 1, 900, 96);
        releaseToRefreshHint.Get<TextGraphic>()!.Align = TextAlign.Centre;
        releaseToRefreshHint.Active = false;
    }

    protected override void OnUpdate()
    {
        var scroll = organizer.scrollList.Scroll;
        bool wasHeld = isHeld;
        isHeld = scroll.IsHeld;
        // Going back up doesn't take the wish back.
        if (isHeld) isPulled |= scroll.Offset.Y <= -pullDownThreshold;
        releaseToRefreshHint.Active = isPulled && isHeld;
        if (isHeld || !wasHeld || !isPulled) return;
        isPulled = false;
        organizer.Renew().Forget();
    }
}
