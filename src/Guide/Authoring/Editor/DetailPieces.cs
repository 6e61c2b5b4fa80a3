namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>Pieces that the editors of places and scenes have in common.</summary>
internal static class DetailPieces
{
    private const float OpenWidth = 1100, DeleteWidth = 500;

    public static bool IsPhone => MobileDeviceInfo.GetDeviceType() == MobileDeviceInfo.MobileDeviceType.Phone;

    /// <summary>Of boxes among the words of a scene: on a tablet they lie on a white card, on a phone on the page itself.</summary>
    public static string FillInWords => IsPhone ? "SurfaceColor" : "QuietFillColor";

    /// <summary>A name with a pencil, which asks for another one.</summary>
    public static TextGraphic NameLine(this Node under, string askTerm, Action ask)
    {
        var line = under.Row("Button.Rename", 30);
        line.Add(new TouchSurface());
        var name = line.Write("Title");
        name.Node.Add(new LayoutElement { MinimumWidth = 0, FlexibleWidth = IsPhone ? 1 : 0 });
        line.Picture("pencil", 54, Theme.Colour("SecondInkColor"));
        line.Add(new Button()).Click += ask;
        line.Called(askTerm, name);
        return name;
    }

    /// <summary>Stands above a part of the editor; answers the line, which has room at its end.</summary>
    public static Node Heading(this Node area, string term)
    {
        var row = area.Row("Heading", 24);
        var title = row.Say("Body", term);
        title.Weight = 600;
        title.Node.Add(new LayoutElement { FlexibleWidth = 1 });
        row.Add(new LetterWatch(letters => row.Get<HorizontalLayout>()!.Wraps = letters > 1));
        return row;
    }

    /// <summary>The same with a word on what can be done, where there is room for it.</summary>
    public static void Heading(this Node area, string term, string hintTerm)
    {
        var row = area.Heading(term);
        if (!IsPhone) row.Say("Caption", hintTerm, "ThirdInkColor").Wraps = false;
    }

    /// <summary>A row of words below another, on what that one means.</summary>
    public static TextGraphic Remark(this Node card, string term) =>
        card.Row("Remark", 0, new Padding(Rows.Inset, Rows.Inset, 30, 36)).Say("Caption", term, "ThirdInkColor");

    /// <summary>Cards that stand side by side, and on a phone below each other.</summary>
    public static Node SideBySide(this Node column, string name) =>
        IsPhone ? column.Column(name, 36) : column.Row(name, 42, alignment: Alignment.UpperLeft);

    /// <summary>Gets as much of the width as its neighbours.</summary>
    public static Node Share(this Node part)
    {
        var size = part.GetOrAdd<LayoutElement>();
        (size.MinimumWidth, size.PreferredWidth, size.FlexibleWidth) = (0, 0, 1);
        return part;
    }

    /// <summary>At the end of the editor: the way to what was edited, and the one to get rid of it. Answers the former.</summary>
    public static Node Foot(this Node column, string openTerm, Action open, string deleteTerm, Action delete)
    {
        var foot = IsPhone ? column.Column("Foot", 24) : column.Row("Foot", 42);
        var button = foot.PrimaryButton(openTerm, open, "camera").Node;
        var bin = foot.QuietButton(deleteTerm, delete, nameof(ColorName.NotificationWarningColor)).Node;
        bin.Get<HorizontalLayout>()!.Spacing = 24;
        bin.Picture("trash-2", 54, Theme.Colour(ColorName.NotificationWarningColor)).Node.SiblingIndex = 0;
        if (IsPhone) return button;
        bin.Share().Get<LayoutElement>()!.PreferredWidth = DeleteWidth;
        bin.Get<HorizontalLayout>()!.Alignment = Alignment.MiddleLeft;
        bin.SiblingIndex = 0;
        button.Get<LayoutElement>()!.PreferredWidth = OpenWidth;
        return button;
    }
}
