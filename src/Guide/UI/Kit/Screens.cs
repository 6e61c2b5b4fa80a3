using System.Numerics;

namespace Lumavo.UI;

/// <summary>What full-screen views with a title and a list are made of.</summary>
public static class Screens
{
    private const float WidestColumn = 1400;
    private const int Margin = 48;

    /// <summary>Ground, a way back, a title, and below them a column that scrolls; on wide screens it keeps to the middle.</summary>
    public static Node ListScreen(this Node screen, string title, Action back)
    {
        screen.Rect.Fill();
        screen.Add(new Image { Colour = Theme.Colour(ColorName.ViewBackgroundColor) });
        var safe = screen.Safe();
        var list = safe.Child("List");
        list.Rect.Fill();
        list.Add(new TouchSurface());

        var content = list.Row("Content", 0, new Padding(Margin, Margin, 24, 96), Alignment.UpperCentre);
        content.Rect.Fill().Anchor(Vector2.UnitY, Vector2.One);
        content.Rect.Pivot = new(0.5f, 1);
        content.Add(new SizeFitter { Vertical = Fit.Preferred });
        list.Add(new ScrollView { Content = content.Rect });

        var column = content.Column("Column", 36);
        column.Add(new LayoutElement { MinimumWidth = 0, PreferredWidth = WidestColumn, FlexibleWidth = 0 });
        column.BackButton(back);
        column.Say("Display", title);
        return column;
    }

    /// <summary>Dims and blurs the whole screen behind a question, so that one still sees where one is.</summary>
    public static Node Veil(this Node canvas)
    {
        var veil = canvas.Child("Mask");
        veil.Rect.Fill();
        veil.Add(new BlurPanel { Colour = Colour.Mix(Colour.White, Theme.Colour(ColorName.NotificationDarkColor), 0.36f) });
        veil.Add(new Panels.BlurEnabler());
        veil.Add(new CanvasGroup());
        return veil;
    }

    /// <summary>A small heading above a card.</summary>
    public static Node Section(this Node column, string title)
    {
        var section = column.Column(title, 24, new Padding(0, 0, 24, 0));
        section.Say("Label", title, "ThirdInkColor");
        return section.RowCard("Rows");
    }

    /// <summary>An arrow against the reading direction.</summary>
    public static Button BackButton(this Node under, Action back)
    {
        var row = under.Row("Top");
        var node = row.Sized("Button.Back", Pieces.RoundButtonSize, Pieces.RoundButtonSize);
        var face = node.Add(new RoundedImage { Colour = Theme.Colour(ColorName.ViewBackgroundColor), Radii = new(Pieces.RoundButtonSize / 2) });
        node.Picture("arrow-left", 66, Theme.Colour(ColorName.ViewForegroundColor)).Node.Rect.InReadingOrder().Pin(0, 0.5f, 66, 66);
        var button = node.Add(new Button { Face = face });
        button.Click += back;
        return button;
    }
}
