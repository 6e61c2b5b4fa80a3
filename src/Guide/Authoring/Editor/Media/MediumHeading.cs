/*
 * Puts a row with thumbnail, name and kind of a record at the top of a menu, and a line below it.
 * Call it before the menu's entries are added, since it appends to the node.
 */
namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>Says above a menu which medium it is about.</summary>
internal static class MediumHeading
{
    private const float Size = 168;

    public static void Build(Node under, SceneObjectRecord record)
    {
        var row = under.Row("Medium", 36, new Padding(12, 0));
        var frame = row.Sized("Picture", Size, Size);
        frame.Add(new RoundedImage { Colour = Theme.Colour("QuietFillColor"), Radii = new(Pieces.PictureRadius), TakesTouches = false });
        frame.Cover(record.GetThumbnail(), Pieces.PictureRadius);
        var words = row.Column("Words", 0);
        words.Add(new LayoutElement { MinimumWidth = 0, PreferredWidth = 0, FlexibleWidth = 1 });
        var name = words.Write("Body", record.objectID);
        (name.Weight, name.Wraps, name.Shortens) = (600, false, true);
        // The term is put together from the asset's type, so a new type needs a term of its own
        // under this prefix.
        words.Say("Caption", "Edit.Kind." + record.GetAssetType(), "ThirdInkColor");
        under.Line();
    }
}
