/*
 * Builds a row with a few words and a button that asks the server again, and switches it between
 * hidden, ready and waiting. Build leaves the row hidden; after that Show sets the whole state
 * from its two arguments.
 */
namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>Stands above the media that are left when the server's can't be had, and asks for them again.</summary>
internal sealed class ServerNotice : Component, IUiComponent
{
    private Button button = null!;
    private CanvasGroup label = null!;
    private Node spinner = null!;

    public static ServerNotice Build(Node under, Action tryAgain)
    {
        var row = under.Row("Server Notice", 36, new Padding(48, 30));
        row.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(Pieces.CardRadius) });
        if (!DetailPieces.IsPhone) row.PictureBesideWords("cloud-off", 66, Theme.Colour("ThirdInkColor"));
        var words = row.Column("Words", 0);
        words.Add(new LayoutElement { MinimumWidth = 0, PreferredWidth = 0, FlexibleWidth = 1 });
        words.Say("Body", "Editor.Media.NoAnswer").Weight = 600;
        words.Say("Label", "Editor.Media.NoAnswer.Hint", "SecondInkColor");
        var notice = new ServerNotice { button = row.SecondaryButton("Button.TryAgain", tryAgain) };
        // The group lets Show make the button's words transparent while they still take up room,
        // so the button keeps its size under the spinner.
        notice.label = notice.button.Node.Find<RichLabel>()!.Node.Add(new CanvasGroup());
        notice.spinner = notice.button.Node.Child("Waiting");
        // Left out of the button's layout, the spinner can fill the button without pushing the
        // words aside.
        notice.spinner.Add(new LayoutElement { Ignored = true });
        notice.spinner.Rect.Fill();
        notice.spinner.Spinner();
        row.Active = false;
        return row.Add(notice);
    }

    public void Show(bool isSilent, bool isAsking)
    {
        // The notice is a component of the row, so this hides the row with all its words.
        Node.Active = isSilent;
        button.Interactable = !isAsking;
        label.Alpha = isAsking ? 0 : 1;
        spinner.Active = isAsking;
    }
}
