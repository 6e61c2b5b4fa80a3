namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>How a row looks: a picture, a name, and a smaller line below it. The chosen one lies on white.</summary>
public sealed class ItemFace
{
    public const float PictureWidth = 246, PictureHeight = 186;

    private readonly RoundedImage ground;
    private readonly TextGraphic title, note;

    private ItemFace(RoundedImage ground, RecordPicture picture, TextGraphic title, TextGraphic note) =>
        (this.ground, Picture, this.title, this.note) = (ground, picture, title, note);

    public RecordPicture Picture { get; }

    public static ItemFace Build(Node row)
    {
        var ground = row.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(54) });
        var line = row.Row("Line", 36, new Padding(30, 36, 0, 0));
        line.Rect.Fill();
        var picture = RecordPicture.Fill(line.Sized("Picture", PictureWidth, PictureHeight));
        var words = line.Column("Words", 6);
        words.Add(new LayoutElement { MinimumWidth = 0, FlexibleWidth = 1 });
        var title = words.Say("Body", "");
        (title.Wraps, title.Shortens, title.Weight) = (false, true, 600);
        var note = words.Say("Caption", "", "ThirdInkColor");
        (note.Wraps, note.Shortens) = (false, true);
        return new(ground, picture, title, note);
    }

    public void Show(string name, string below, bool isChosen)
    {
        title.SetTerm(name);
        note.SetTerm(below);
        ground.Colour = ground.Colour.WithAlpha(isChosen ? 1 : 0);
    }
}
