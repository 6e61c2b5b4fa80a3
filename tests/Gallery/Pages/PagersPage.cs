/*
 * Shows two swiped views: full pages with a row of dots, and a carousel of year cards. The
 * engine's Pager and Carousel move the content and report a fractional Progress; Dots and
 * Shrinking read it in their late update and restyle the children of their own node. Both match
 * child number to page number, so those nodes must hold nothing but one child per page, in the
 * same order. Both skip the work while Progress stands still.
 */
using System.Numerics;
using Lumavo.Engine;

namespace Lumavo.Gallery.Pages;

/// <summary>Pages that are turned by a swipe, and cards of which one snaps to the middle.</summary>
public static class PagersPage
{
    private static readonly (string Icon, string Title, string Text)[] Screens =
    [
        ("map", "Find the places", "Seven numbers on the map are seven doors into the town's past."),
        ("camera", "Look through the camera", "Move the phone slowly over the ground, and the ship comes in."),
        ("headphones", "Listen", "Every place has a voice. Headphones make the harbour sound near."),
    ];

    private static readonly string[] Roofs = ["#A65B41", "#6E7B84", "#0E6F73", "#B8863B", "#4F7361"];

    public static void Build(Node page, Look look)
    {
        AddPager(page, look);
        AddCarousel(page, look);
    }

    private static void AddPager(Node page, Look look)
    {
        var card = page.Card(look, "Pages");
        var frame = card.Field("Frame", 100, 780);
        frame.Add(new RoundedImage { Colour = look.Quiet, Radii = new(48) });
        frame.Add(new Mask { Radii = new(48) });
        // The pager is a node inside the masked frame, so pages that slide out are cut at its
        // rounded edge.
        var pager = frame.Child("Pager").With(rect => rect.Fill());
        pager.Add(new TouchSurface());
        foreach (var (icon, title, text) in Screens)
        {
            var screen = pager.Child(title);
            screen.Child("Icon").With(rect => rect.Pin(0.5f, 1, 168, 168, 0, -108)).Add(new IconImage { Name = icon, Colour = look.Way, TakesTouches = false });
            var words = screen.Column("Words", 24);
            words.Rect.Fill(150, 150, 342, 60);
            words.Say(title, Look.Title, look.Ink).Align = TextAlign.Centre;
            words.Say(text, Look.Body, look.Second).Align = TextAlign.Centre;
        }
        var dots = card.Row("Dots", 18, Alignment.MiddleCentre);
        // One dot per screen in the same order, which is what lets Dots take the child's number
        // for the page's.
        foreach (var _ in Screens) dots.Field("Dot", 18, 18).Add(new RoundedImage { Colour = look.Way, Radii = new(9) });
        dots.Add(new Dots(pager.Add(new Pager())));
    }

    private static void AddCarousel(Node page, Look look)
    {
        var card = page.Card(look, "Carousel");
        var frame = card.Field("Frame", 100, 390);
        frame.Add(new TouchSurface());
        frame.Add(new Mask());
        var carousel = frame.Add(new Carousel { Spacing = 36 });
        for (int year = 1740; year < 1760; year++)
        {
            // The cards are direct children of the frame, and Shrinking counts them by position:
            // another child added before them would shift the numbers.
            var picture = frame.Child($"{year}").With(rect => rect.SizeDelta = new(450, 330));
            // The five colours repeat by year: 1740 % 5 = 0 takes the first, 1743 the fourth.
            picture.Add(new RoundedImage { Colour = Colour.Hex(Roofs[year % Roofs.Length]), Radii = new(42) });
            picture.Centred($"{year}", Look.Title, Colour.White);
        }
        frame.Add(new Shrinking(carousel));
        var answer = card.Say("1740", Look.Name, look.Second);
        answer.Align = TextAlign.Centre;
        // Index 0 is 1740, so the offset must match the loop's first year: card 3 reads 1743.
        carousel.Changed += index => answer.Text = $"{1740 + index}";
        // Comes after the handler is attached, so a Changed raised by this jump already reaches
        // the label.
        carousel.ScrollTo(3, animated: false);
    }

    /// <summary>One dot a page; the one of the page in view is long.</summary>
    private sealed class Dots(Pager pager) : Component
    {
        /// <summary>
        /// Differs from a Progress of 0, so the first late update styles the dots even if nothing
        /// has moved.
        /// </summary>
        private float shown = -1;

        protected override void OnLateUpdate()
        {
            if (shown == pager.Progress) return;
            shown = pager.Progress;
            for (int i = 0; i < Node.Children.Count; i++)
            {
                // Nearness falls from 1 to 0 within one page. At Progress 1.25, dot 1 has 0.75 and
                // becomes 45 wide with alpha 0.825; dot 2 has 0.25 and becomes 27 wide with alpha
                // 0.475. Between two pages the widths add up to the same sum, so the row keeps its
                // length.
                float near = 1 - Math.Min(1, MathF.Abs(shown - i));
                var dot = Node.Children[i];
                dot.Get<LayoutElement>()!.PreferredWidth = 18 + 36 * near;
                dot.Get<Graphic>()!.Colour = dot.Get<Graphic>()!.Colour.WithAlpha(0.3f + 0.7f * near);
            }
        }
    }

    /// <summary>The further from the middle, the smaller and fainter.</summary>
    private sealed class Shrinking(Carousel carousel) : Component
    {
        private float shown = -1;

        protected override void OnLateUpdate()
        {
            if (shown == carousel.Progress) return;
            shown = carousel.Progress;
            for (int i = 0; i < Node.Children.Count; i++)
            {
                // Capped at one card's distance, so cards further out look alike: scale 0.88,
                // alpha 0.55. Half a card away gives 0.94 and 0.775.
                float away = Math.Min(1, MathF.Abs(shown - i));
                Node.Children[i].LocalScale = new Vector3(1 - 0.12f * away);
                // The cards are built without a CanvasGroup; the first pass adds it and later ones
                // reuse it. Its alpha fades picture and year together.
                Node.Children[i].GetOrAdd<CanvasGroup>().Alpha = 1 - 0.45f * away;
            }
        }
    }
}
