namespace Lumavo.UI;

/// <summary>The one rule for what stands at an edge: its place is given for people who read from the left, the others see it mirrored.</summary>
public static class ReadingOrder
{
    /// <summary>From now on left is where a line begins. Maps, media controls and what lies in the world don't ask for it.</summary>
    public static UiRect InReadingOrder(this UiRect rect)
    {
        rect.Node.GetOrAdd<Turner>().Turn();
        return rect;
    }

    private sealed class Turner : Component, IUiComponent
    {
        protected override void OnEnabled()
        {
            Localisation.Localised += Turn;
            Turn();
        }

        protected override void OnDisabled() => Localisation.Localised -= Turn;

        public void Turn() => Node.Rect.IsMirrored = Localisation.IsRightToLeft;
    }
}
