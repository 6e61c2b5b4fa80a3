/*
 * Builds a row of marks, one for each page, then lets the caller hide the surplus and highlight
 * the current one. Count and Show only change marks that Build has made.
 */
namespace Lumavo.UI;

/// <summary>Says which of how many pages is seen.</summary>
public sealed class PageDots(CanvasGroup group) : Component, IUiComponent
{
    /// <summary>What they take at the top of a page.</summary>
    public const int Height = 96;

    private const float Length = 96, Thickness = 12, FadeSeconds = 0.2f, Resting = 0.4f;

    private readonly List<RoundedImage> marks = [];

    public static PageDots Build(Node under, int pages)
    {
        var place = under.Child("Pagination Area");
        place.Add(new SetSafeArea());
        var row = place.Row("Pagination", 18, alignment: Alignment.MiddleCentre);
        // Three pages give 3 * (96 + 18) = 342, one gap more than the 324 that marks and gaps
        // fill.
        row.Rect.Pin(0.5f, 1, pages * (Length + 18), 96, 0, -18);
        var dots = new PageDots(row.Add(new CanvasGroup { BlocksInput = false }));
        for (int i = 0; i < pages; i++)
            dots.marks.Add(row.Sized("Dot", Length, Thickness).Add(new RoundedImage { Colour = Theme.Colour(ColorName.OnboardingForegroundColor), Radii = new(Thickness / 2), TakesTouches = false }));
        return row.Add(dots);
    }

    /// <summary>Shows marks for so many of the pages.</summary>
    public void Count(int pages)
    {
        // A number above what was built adds no marks; zero or less hides them all.
        for (int i = 0; i < marks.Count; i++) marks[i].Node.Active = i < pages;
    }

    public void Show(int index, bool visible)
    {
        group.Alpha = visible ? 1 : 0;
        // The index counts from 0; one that fits no mark, such as -1, leaves them all at Resting.
        for (int i = 0; i < marks.Count; i++) marks[i].FadeTo(i == index ? 1 : Resting, FadeSeconds);
    }
}
