/*
 * Draws the group as circles that keep their places from one call of Show to the next. Show first
 * brings the list of places up to date, then makes and paints the nodes, and at last has Arrange
 * set them in rows. A place and its circle share one index, so this node may have no children but
 * circles. Surplus circles are hidden and used again.
 */
using System.Numerics;

namespace Lumavo.UI;

/// <summary>A circle for each guest: ready, loading, looking for the board, or missing. A guest keeps its circle.</summary>
internal sealed class GuestCircles : Component, IUiComponent
{
    private const float Large = 144, Small = 96, Gap = 24;
    private const int MostLarge = 10;

    private static readonly (string Icon, string Fill, string Ink) Ready = ("check", "WayColor", "SurfaceColor"),
        Looking = ("scan", "QuietFillColor", "PositionColor"), Loading = ("download", "QuietFillColor", "AccentColor"), Missing = ("user", "SurfaceColor", "ThirdInkColor");

    /// <summary>By circle, the peer that it stands for.</summary>
    private readonly List<string?> places = [];

    /// <summary>
    /// The circles are placed by hand, so this element tells the layout around them how much height
    /// they need.
    /// </summary>
    private LayoutElement room = null!;

    protected override void OnCreated() => room = Node.Add(new LayoutElement());

    public void Show(IReadOnlyDictionary<string, PeerInfo> peers, string station, int expected)
    {
        // A guest who leaves makes a gap instead of moving the others up.
        for (int i = 0; i < places.Count; i++)
            if (places[i] is { } peer && !peers.ContainsKey(peer)) places[i] = null;
        foreach (string peer in peers.Keys.Except(places.OfType<string>()).ToArray())
        {
            // The first gap is filled before the list grows: with A, gap, C, a new D gets the
            // second circle.
            int free = places.IndexOf(null);
            if (free < 0) places.Add(peer);
            else places[free] = peer;
        }
        // Never cuts off a guest who is there. With A, gap, C and 2 expected, the count is 3; with
        // 4 expected it is 4 and one empty place is added.
        int count = Math.Max(expected, places.FindLastIndex(peer => peer is not null) + 1);
        while (places.Count < count) places.Add(null);
        // Only empty places at the end can go here, as the count reaches at least to the last
        // guest.
        places.RemoveRange(count, places.Count - count);

        while (Node.Children.Count < count) AddCircle();
        for (int i = 0; i < Node.Children.Count; i++)
        {
            Node.Children[i].Active = i < count;
            // The lookup finds each peer, because those no longer in the dictionary lost their
            // places in the first step.
            if (i < count) Paint(Node.Children[i], places[i] is { } peer ? LookOf(peers[peer], station) : Missing);
        }
        Arrange();
    }

    protected override void OnRectChanged() => Arrange();

    /// <summary>
    /// Calibration is asked first, so a guest who has the content but hasn't found the board still
    /// counts as looking.
    /// </summary>
    private static (string, string, string) LookOf(PeerInfo peer, string station) =>
        !peer.IsCalibrated ? Looking : peer.DownloadedContentPerStation.Contains(station) ? Ready : Loading;

    /// <summary>
    /// Paint and Arrange find these parts by their type, so each circle needs all three.
    /// </summary>
    private void AddCircle()
    {
        var circle = Node.Child("Guest");
        circle.Add(new RoundedImage { TakesTouches = false });
        circle.Add(new Border { Colour = Theme.Colour("LineColor"), Width = 6 });
        circle.Picture("user", 60, Colour.White);
    }

    private static void Paint(Node circle, (string Icon, string Fill, string Ink) look)
    {
        circle.Get<RoundedImage>()!.Colour = Theme.Colour(look.Fill);
        circle.Get<Border>()!.Enabled = look == Missing;
        var icon = circle.Find<IconImage>()!;
        (icon.Name, icon.Colour) = (look.Icon, Theme.Colour(look.Ink));
    }

    /// <summary>Many guests get smaller circles.</summary>
    private void Arrange()
    {
        float size = places.Count > MostLarge ? Small : Large, step = size + Gap;
        // The last circle in a row needs no gap, so one is added to the width: 816 holds (816 +
        // 24) / 168 = 5 large circles. A width too small for one still gives 1, which keeps the
        // divisions below from dividing by zero.
        int inRow = Math.Max(1, (int)((Node.Rect.Width + Gap) / step));
        for (int i = 0; i < places.Count; i++)
        {
            var circle = Node.Children[i];
            // With 5 in a row, the circle at index 7 stands in column 2 of row 1, at 336 and -168.
            circle.Rect.InReadingOrder().Pin(0, 1, size, size, i % inRow * step, -(i / inRow) * step);
            circle.Get<RoundedImage>()!.Radii = new(size / 2);
            circle.Find<IconImage>()!.Node.Rect.Pin(0.5f, 0.5f, size * 0.42f, size * 0.42f);
        }
        // Rounds the rows up and drops the gap below the last: 7 circles, 5 in a row, make 2 rows
        // and 2 * 168 - 24 = 312. Without circles the height is 0.
        room.PreferredHeight = room.MinimumHeight = (places.Count + inRow - 1) / inRow * step - (places.Count > 0 ? Gap : 0);
    }
}
