/*
 * Builds the look of a row once and then only changes its contents, so that a row can be filled
 * again for another item. Build lays a ground behind a line of picture, words and number and keeps
 * what changes; Show sets the three texts and the ground. The picture is loaded apart from that,
 * through Picture, by whoever owns the row.
 */
namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>How a row looks: a picture, a name, a smaller line below it, and a number at the end. The chosen one lies on white.</summary>
public sealed class ItemFace
{
    public const float PictureWidth = 246, PictureHeight = 186;

    private readonly RoundedImage ground;
    private readonly TextGraphic title, note, number;

    private ItemFace(RoundedImage ground, RecordPicture picture, TextGraphic title, TextGraphic note, TextGraphic number) =>
        (this.ground, Picture, this.title, this.note, this.number) = (ground, picture, title, note, number);

    public RecordPicture Picture { get; }

    public static ItemFace Build(Node row)
    {
        var ground = row.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(54) });
        var line = row.Row("Line", 36, new Padding(30, 36, 0, 0));
        line.Rect.Fill();
        var frame = line.Sized("Picture", PictureWidth, PictureHeight);
        var picture = RecordPicture.Fill(frame);
        picture.StandIn = EditorPieces.NoPicture(frame);
        var words = line.Column("Words", 6);
        // The words take what picture and number leave and may become narrower than their text,
        // which is why title and note shorten instead of pushing the number out.
        words.Add(new LayoutElement { MinimumWidth = 0, FlexibleWidth = 1 });
        var title = words.Write("Body");
        (title.Wraps, title.Shortens, title.Weight) = (false, true, 600);
        var note = words.Write("Caption", colour: "ThirdInkColor");
        (note.Wraps, note.Shortens) = (false, true);
        var number = line.Write("Caption", colour: "ThirdInkColor");
        (number.Weight, number.Wraps) = (600, false);
        return new(ground, picture, title, note, number);
    }

    public void Show(string name, string below, string end, bool isChosen)
    {
        (title.Text, note.Text, number.Text) = (name, below, end);
        // Only the alpha changes, so the ground stays in place, unseen, in rows that aren't
        // chosen.
        ground.Colour = ground.Colour.WithAlpha(isChosen ? 1 : 0);
    }
}
