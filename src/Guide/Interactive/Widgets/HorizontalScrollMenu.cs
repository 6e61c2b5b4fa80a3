/*
 * Moves a strip of pages sideways with the finger and settles on one page when the finger is
 * lifted. Pressing records where the finger is, dragging shifts the node by each step, and
 * releasing calls SelectPageItem, which chooses a page, highlights it, slides it to the middle and
 * raises the events. Code can choose a page by index through the same method. While the strip
 * slides, _isTweening blocks further choices.
 */
using System.Numerics;

namespace Lumavo.UI.Widgets;

/// <summary>A strip of pages: a tap or a drag brings one to the middle of the screen.</summary>
[Content("HorizontalScrollMenu")]
public sealed class HorizontalScrollMenu : Component, IUiComponent, IPointerDown, IDrag, IPointerUp
{
    /// <summary>One page, and who hears that it was chosen or left.</summary>
    public sealed class Page
    {
        [Setting] public Node? selectionTransform;
        [Setting] public Wired onSelectEvent = new(), onDeselectEvent = new();

        public Page() { }

        public Page(Node? place, Action? selected = null)
        {
            selectionTransform = place;
            if (selected is not null) onSelectEvent += selected;
        }

        public void SetAlpha(float alpha)
        {
            // The CanvasGroup is added the first time a page's opacity is set.
            if (selectionTransform is not null) selectionTransform.GetOrAdd<CanvasGroup>().Alpha = alpha;
        }
    }

    private const float TapReach = 5, RestingScale = 0.9f, SnapSeconds = 0.25f;
    /// <summary>
    /// Stands in for an index; being negative, it can't be the place of a page in the list.
    /// </summary>
    private const int ByPointer = -1;

    private Page? currentlySelectedPage;
    private bool _isTweening;
    private Vector2 _startingMousePosition, _lastMousePosition;

    [Setting] public List<Page> pages = [];
    [Setting] public float deselectedOpacity = 0.5f;
    [Setting] public bool runDeselectEventAtStart, enableScrolling = true;

    /// <summary>Another page was chosen.</summary>
    [Setting] public Wired OnPageChanged = new();

    protected override void OnStarted()
    {
        if (!runDeselectEventAtStart) return;
        foreach (var page in pages) page.onDeselectEvent.Raise();
    }

    public void OnPointerDown(PointerEvent press) => OnFingerDown();

    public void OnDrag(PointerEvent drag) => OnFingerDrag();

    public void OnPointerUp(PointerEvent release) => SelectPageItem();

    /// <summary>
    /// The first position stays until release, to tell a tap from a drag; the second moves along
    /// with every drag.
    /// </summary>
    public void OnFingerDown() => _startingMousePosition = _lastMousePosition = InputHelpers.GetMouseOrTouchPosition();

    public void OnFingerDrag()
    {
        if (!enableScrolling) return;
        var finger = InputHelpers.GetMouseOrTouchPosition();
        // Adds only the step since the last event: a finger going from 300 to 312 moves the strip
        // by 12.
        Node.Position += new Vector3(finger.X - _lastMousePosition.X, 0, 0);
        _lastMousePosition = finger;
    }

    /// <summary>The page under the finger after a tap, the one nearest to the middle of the screen after a drag.</summary>
    public void SelectPageItem() => SelectPageItem(ByPointer);

    [Operation]
    public void SelectPageItem(int index)
    {
        if (_isTweening) return;
        // All pages are dimmed first, so the former choice needs no separate treatment. If no page
        // is then found, all remain dimmed.
        foreach (var page in pages) Show(page, deselectedOpacity, RestingScale);
        // An index outside the list gives null, and the method ends below without raising events.
        var chosen = index == ByPointer ? NearestToPointer() : pages.ElementAtOrDefault(index);
        if (chosen?.selectionTransform is not { } place) return;
        Show(chosen, 1, 1);
        if (enableScrolling) BringToMiddle(place);
        // Comes after the slide, so that a short drag which ends on the same page still brings it
        // back to the middle, but without repeating the events.
        if (chosen == currentlySelectedPage) return;
        currentlySelectedPage?.onDeselectEvent.Raise();
        currentlySelectedPage = chosen;
        chosen.onSelectEvent.Raise();
        OnPageChanged.Raise();
    }

    private Page? NearestToPointer()
    {
        float finger = InputHelpers.GetMouseOrTouchPosition().X;
        // Pressed at 300 and released at 303 is a tap, released at 305 a drag. Only the sideways
        // distance counts.
        bool isTap = MathF.Abs(finger - _startingMousePosition.X) < TapReach;
        float reference = isTap ? finger : Screen.Width / 2f;
        // MinBy returns null if no page has a node.
        return pages.Where(page => page.selectionTransform is not null).MinBy(page => MathF.Abs(PlaceOf(page.selectionTransform!) - reference));
    }

    private void BringToMiddle(Node page)
    {
        _isTweening = true;
        // The strip moves by what the page lacks to the middle: on a screen 1080 wide, a page at
        // 800 needs 540 - 800 = -260.
        var place = Node.Position + new Vector3(Screen.Width / 2f - PlaceOf(page), 0, 0);
        Node.MoveTo(place, SnapSeconds).WhenDone(() => _isTweening = false);
    }

    private static void Show(Page page, float alpha, float scale)
    {
        page.SetAlpha(alpha);
        if (page.selectionTransform is not null) page.selectionTransform.LocalScale = new Vector3(scale);
    }

    private static float PlaceOf(Node page) => Pointer.ScreenPoint(page).X;
}
