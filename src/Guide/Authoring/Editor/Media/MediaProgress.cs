/*
 * Shows one transfer at a time on a card that is built once and reused. Show names the file, sets
 * share and picture back and fades the card in; the owner then sets Share and Picture as the work
 * goes on, and calls Hide at the end. The component sits on the node that fills the parent, so
 * fading and switching off take the whole card with them.
 */
using System.Numerics;

namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>A small card at the foot of the editor: what is on its way, and how far it is.</summary>
internal sealed class MediaProgress : Component, IUiComponent
{
    private const float Width = 1560, PictureSize = 144, LineHeight = 12, AboveFoot = 72, Seconds = 0.25f;

    private CanvasGroup group = null!;
    private FramedPicture picture = null!;
    private IconImage sign = null!;
    private TextGraphic text = null!, percentage = null!;
    private Image line = null!;

    /// <summary>From 0 to 1.</summary>
    public float Share
    {
        // Bar and number come from the same value, which isn't clamped here: 0.256 fills about a
        // quarter and reads "26 %".
        set
        {
            line.Fill = value;
            percentage.Text = $"{value * 100:0} %";
        }
    }

    public Texture? Picture
    {
        set
        {
            picture.Show(value);
            // The cloud stands in for a missing picture, so setting null brings it back.
            sign.Node.Active = value is null;
        }
    }

    public static MediaProgress Build(Node under)
    {
        // The place covers the whole parent only to hold the card at its foot, in the middle and
        // 72 above the edge.
        var place = under.Row("Progress", 0, new Padding(60, 60, 0, (int)AboveFoot), Alignment.LowerCentre);
        place.Rect.Fill();
        var card = place.Row("Card", 36, new Padding(36));
        card.Add(new LayoutElement { MinimumWidth = 0, PreferredWidth = Width, FlexibleWidth = 0 });
        card.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(Pieces.CardRadius) });
        card.Add(new Shadow());
        var made = new MediaProgress { group = place.Add(new CanvasGroup()) };

        var frame = card.Sized("Picture", PictureSize, PictureSize);
        frame.Add(new RoundedImage { Colour = Theme.Colour("QuietFillColor"), Radii = new(Pieces.PictureRadius), TakesTouches = false });
        made.sign = frame.Picture("cloud-upload", 66, Theme.Colour("ThirdInkColor"));
        made.sign.Node.Rect.Pin(0.5f, 0.5f, 66, 66);
        made.picture = FramedPicture.Build(frame);

        var words = card.Column("Words", 24);
        // With a preferred width of 0 the words get just what is left, whatever the length of the
        // name: at full width 1560 - 2 * 36 - 144 - 36 = 1308.
        words.Add(new LayoutElement { MinimumWidth = 0, PreferredWidth = 0, FlexibleWidth = 1 });
        var top = words.Row("Top", 24);
        made.text = top.Write("Label");
        (made.text.Wraps, made.text.Shortens) = (false, true);
        // The name gives way and shortens, so that the percentage keeps its room at the end.
        made.text.Node.Add(new LayoutElement { MinimumWidth = 0, PreferredWidth = 0, FlexibleWidth = 1 });
        made.percentage = top.Say("Label", "", "ThirdInkColor");
        made.percentage.Wraps = false;
        var way = words.Sized("Line", float.NaN, LineHeight);
        way.Add(new RoundedImage { Colour = Theme.Colour("LineColor"), Radii = new(LineHeight / 2), TakesTouches = false });
        var done = way.Child("Done");
        done.Rect.Fill();
        made.line = done.Add(new RoundedImage
        {
            Colour = Theme.Colour("AccentColor"), Radii = new(LineHeight / 2), FillKind = FillKind.Horizontal, TakesTouches = false,
        });
        place.Active = false;
        return place.Add(made);
    }

    /// <summary>The term's "{file}" is replaced by the name.</summary>
    public void Show(string file, string term)
    {
        // A term without the placeholder is shown as it is, without the name.
        text.Text = Global.Instance.GetTermTranslationOrTerm(term).Replace("{file}", file, StringComparison.Ordinal);
        (Share, Picture) = (0, null);
        Tweens.Kill(Node);
        (Node.Active, group.Alpha) = (true, 0);
        group.FadeTo(1, Seconds);
    }

    public void Hide()
    {
        Tweens.Kill(Node);
        // The node is switched off only when the fade is done; sooner, the card would vanish at
        // once.
        group.FadeTo(0, Seconds).WhenDone(() => Node.Active = false);
    }
}
