/*
 * Passes drags on from one element to something else that can move, in two ways. The first class
 * copies each phase of a drag to the list above it and to the drag handlers on that list's node,
 * and turns to the sheet only where there is no such list. The second sits on a list itself and
 * decides once, at the start of a drag, whether its own list or another target gets it; the later
 * phases follow that decision until the drag ends.
 */
namespace Lumavo.UI.Helpers
{
    /// <summary>Lets a drag on an element scroll the list around it, or else move the sheet that it stands on. Nothing here creates it.</summary>
    public sealed class PassInputScrollEvent : Component, IUiComponent, IBeginDrag, IDrag, IEndDrag
    {
        private ScrollView? parentScrollRect;
        private PoiPanelLayoutController? poiPanelLayoutController;
        private IBeginDrag[] parentBeginDragHandlers = [];
        private IDrag[] parentDragHandlers = [];
        private IEndDrag[] parentEndDragHandlers = [];

        protected override void OnStarted()
        {
            // Both searches begin at the parent, and a missing result stays null: without a list
            // the handler arrays keep their empty defaults, so the loops below do nothing.
            parentScrollRect = Node.Parent?.Above<ScrollView>();
            poiPanelLayoutController = Node.Parent?.Above<PoiPanelLayoutController>();
            if (parentScrollRect is not { Node: var list }) return;
            parentBeginDragHandlers = [.. list.GetAll<IBeginDrag>()];
            parentDragHandlers = [.. list.GetAll<IDrag>()];
            parentEndDragHandlers = [.. list.GetAll<IEndDrag>()];
        }

        public void OnBeginDrag(PointerEvent drag)
        {
            parentScrollRect?.OnBeginDrag(drag);
            foreach (var receiver in parentBeginDragHandlers) receiver.OnBeginDrag(drag);
            PassToSheet(drag);
        }

        public void OnDrag(PointerEvent drag)
        {
            parentScrollRect?.OnDrag(drag);
            foreach (var receiver in parentDragHandlers) receiver.OnDrag(drag);
            PassToSheet(drag);
        }

        public void OnEndDrag(PointerEvent drag)
        {
            parentScrollRect?.OnEndDrag(drag);
            foreach (var receiver in parentEndDragHandlers) receiver.OnEndDrag(drag);
            PassToSheet(drag);
        }

        private void PassToSheet(PointerEvent drag)
        {
            // The beginning, the moves and the end all reach the sheet through this one call.
            if (parentScrollRect is null) poiPanelLayoutController?.OnPanelDragFromScrollRect(drag);
        }
    }
}

namespace Lumavo.UI
{
    /// <summary>Hands drags across the direction of its own list to another list or to a pager. Nothing here creates it.</summary>
    public sealed class PassScrollEventToParentScrollRect : Component, IUiComponent, IBeginDrag, IDrag, IEndDrag
    {
        private ScrollView _myScrollRect = null!;
        private bool scrollOther, scrollOtherHorizontally;

        public ScrollView? otherScrollRect;
        public Pager? otherSwipePager;
        public bool searchForSwipePagerUpHierarchy;

        protected override void OnCreated()
        {
            // The list must be on this same node, since its direction is read in the next line
            // without a null check.
            _myScrollRect = Node.Get<ScrollView>()!;
            // A list that scrolls both ways counts as vertical, so it gives sideways drags away.
            scrollOtherHorizontally = _myScrollRect.Vertical;
            WarnOfMistakes();
            if (otherScrollRect is null && searchForSwipePagerUpHierarchy) otherSwipePager = Node.Above<Pager>();
        }

        public void OnBeginDrag(PointerEvent drag)
        {
            var way = System.Numerics.Vector2.Abs(drag.Position - drag.PressPosition);
            // A vertical list pressed at (100, 100) and dragged to (130, 110) has moved 30 by 10,
            // so the drag goes to the other target. Equal distances keep it in this list, as both
            // comparisons are strict.
            scrollOther = scrollOtherHorizontally ? way.X > way.Y : way.X < way.Y;
            if (!scrollOther) return;
            // Switched off for as long as the other target has the drag; OnEndDrag switches it on
            // again.
            _myScrollRect.Enabled = false;
            if (otherScrollRect is not null) otherScrollRect.OnBeginDrag(drag);
            else otherSwipePager?.OnBeginDrag(drag);
        }

        public void OnDrag(PointerEvent drag)
        {
            if (!scrollOther) return;
            if (otherScrollRect is not null) otherScrollRect.OnDrag(drag);
            else otherSwipePager?.OnDrag(drag);
        }

        public void OnEndDrag(PointerEvent drag)
        {
            if (!scrollOther) return;
            scrollOther = false;
            _myScrollRect.Enabled = true;
            if (otherScrollRect is not null) otherScrollRect.OnEndDrag(drag);
            else otherSwipePager?.OnEndDrag(drag);
        }

        private void WarnOfMistakes()
        {
            if (_myScrollRect.Vertical)
            {
                if (_myScrollRect.Horizontal) Log.Info("You have added the PassScrollEventToParentScrollRect to a scroll view that already has both directions selected");
                if (otherScrollRect is { Horizontal: false } && otherSwipePager is null) Log.Info("The other scroll rect doesn't support scrolling horizontally");
            }
            else if (otherScrollRect is { Vertical: false }) Log.Info("The other scroll rect doesnt support scrolling vertically");
        }
    }
}
