/*
 * Moves a row of headings sideways and keeps one of them selected. A press notes where it began, a
 * drag moves the whole node, and the release picks the nearest heading through SelectPageItem.
 * That highlights the heading, slides it to the middle and tells the listeners if the selection
 * has changed.
 */
using System.Numerics;

namespace Lumavo.UI.Widgets;

/// <summary>A strip of headings: a tap or a drag brings one to the middle of the screen.</summary>
public sealed class HorizontalScrollMenu : Component, IUiComponent, IPointerDown, IDrag, IPointerUp
{
    /// <summary>One heading, and who hears that it was chosen or left.</summary>
    public sealed record Page(Node selectionTransform, Action? onSelectEvent = null, Action? onDeselectEvent = null)
    {
        public void SetAlpha(float alpha) => selectionTransform.GetOrAdd<CanvasGroup>().Alpha = alpha;
    }

    private const float TapReach = 5, RestingScale = 0.9f, SnapSeconds = 0.25f;

    private Page? currentlySelectedPage;
    private bool _isTweening;
    private float startingX, lastX;

    public List<Page> pages = [];
    public float deselectedOpacity = 0.5f;
    public bool runDeselectEventAtStart, enableScrolling = true;

    public event Action? OnPageChanged;

    protected override void OnStarted()
    {
        if (!runDeselectEventAtStart) return;
        foreach (var page in pages) page.onDeselectEvent?.Invoke();
    }

    public void OnPointerDown(PointerEvent press) => startingX = lastX = press.Position.X;

    public void OnDrag(PointerEvent drag)
    {
        if (enableScrolling) Node.Position += new Vector3(drag.Position.X - lastX, 0, 0);
        // Kept up to date so that each drag event adds only its own step.
        lastX = drag.Position.X;
    }

    public void OnPointerUp(PointerEvent release)
    {
        // Only the ends of the gesture count: 4 pixels apart is a tap, 5 a drag. A tap takes the
        // heading nearest the finger, a drag the one nearest the middle.
        bool isTap = MathF.Abs(release.Position.X - startingX) < TapReach;
        float reference = isTap ? release.Position.X : Screen.Width / 2f;
        SelectPageItem(Enumerable.Range(0, pages.Count).MinBy(index => MathF.Abs(PlaceOf(pages[index]) - reference)));
    }

    public void SelectPageItem(int index)
    {
        // Ignored during a slide, when the headings' places are still changing.
        if (_isTweening || index >= pages.Count) return;
        foreach (var page in pages) Show(page, deselectedOpacity, RestingScale);
        var chosen = pages[index];
        Show(chosen, 1, 1);
        if (enableScrolling) BringToMiddle(chosen);
        // The same heading still slides back to the middle after a drag, but nobody is told again.
        if (chosen == currentlySelectedPage) return;
        currentlySelectedPage?.onDeselectEvent?.Invoke();
        currentlySelectedPage = chosen;
        chosen.onSelectEvent?.Invoke();
        OnPageChanged.Raise();
    }

    private void BringToMiddle(Page page)
    {
        _isTweening = true;
        // On a screen 1080 wide, a heading at 700 gives 540 - 700 = -160, so the strip goes 160 to
        // the left.
        var place = Node.Position + new Vector3(Screen.Width / 2f - PlaceOf(page), 0, 0);
        Node.MoveTo(place, SnapSeconds).WhenDone(() => _isTweening = false);
    }

    private static void Show(Page page, float alpha, float scale)
    {
        page.SetAlpha(alpha);
        page.selectionTransform.LocalScale = new Vector3(scale);
    }

    private static float PlaceOf(Page page) => Pointer.ScreenPoint(page.selectionTransform).X;
}
