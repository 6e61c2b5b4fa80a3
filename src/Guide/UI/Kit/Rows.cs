using System.Numerics;

namespace Lumavo.UI;

/// <summary>Lines of a list: a picture, words, and at the end what they stand at.</summary>
public static class Rows
{
    public const int Inset = 48;

    /// <summary>A white card for rows, which thin lines part from each other.</summary>
    public static Node RowCard(this Node under, string name)
    {
        var card = under.Column(name, 0);
        card.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(Pieces.CardRadius) });
        card.Add(new Mask { Radii = new(Pieces.CardRadius) });
        card.Add(new RowLines());
        return card;
    }

    /// <summary>Picture and words.</summary>
    public static Node ListRow(this Node under, string icon, string term)
    {
        var row = under.Row(term, 42, new Padding(Inset, 24));
        row.Add(new LayoutElement { MinimumHeight = Pieces.RowHeight });
        row.Add(new Image { Colour = Theme.Colour("SurfaceColor") });
        row.PictureBesideWords(icon, 60, Theme.Colour("SecondInkColor")).Node.Name = "Image";
        var label = row.Say("Body", term);
        label.Node.Name = "Label";
        label.Weight = 500;
        label.Node.Add(new LayoutElement { FlexibleWidth = 1 });
        return row;
    }

    /// <summary>A row that does something when pressed; its arrow says that it leads on.</summary>
    public static Node ActionRow(this Node under, string icon, string term, Action click)
    {
        var row = under.ListRow(icon, term);
        var arrow = row.Picture("chevron-right", 54, Theme.Colour("ThirdInkColor")).Node;
        arrow.Name = "Arrow";
        row.Add(new Button { Face = row.Get<Image>() }).Click += click;
        return row;
    }

    /// <summary>Pressed anywhere, it turns its switch.</summary>
    public static ToggleSlider SwitchRow(this Node under, string icon, string term)
    {
        var row = under.ListRow(icon, term);
        var toggle = row.ToggleSlider();
        row.Add(new Button { Face = row.Get<Image>() }).Click += toggle.DoToggle;
        return toggle;
    }

    /// <summary>What the row stands at, after its words. Large letters may leave no room for both beside each other: then it stands below them.</summary>
    public static RichLabel Value(this Node row, string termOrText)
    {
        var label = row.Find<TextGraphic>(includeInactive: true)!.Node;
        var words = row.Row("Words");
        words.SiblingIndex = label.SiblingIndex;
        words.Add(new LayoutElement { MinimumWidth = 0, FlexibleWidth = 1 });
        words.Add(new LetterWatch(letters => words.Get<HorizontalLayout>()!.Wraps = letters > 1));
        label.SetParent(words, keepWorldPose: false);
        var value = words.Say("Label", termOrText, "ThirdInkColor");
        value.Node.Name = "Value";
        value.Weight = 400;
        value.Wraps = false;
        return value;
    }

    /// <summary>Draws a line above every row that is shown, but not above the first.</summary>
    private sealed class RowLines : Component, IUiComponent
    {
        protected override void OnEnabled() => Draw();

        protected override void OnRectChanged() => Draw();

        private void Draw()
        {
            bool isFirst = true;
            foreach (var row in Node.Children)
            {
                if (!row.Active) continue;
                var line = row.FindNode("Line") ?? AddLine(row);
                line.Active = !isFirst;
                isFirst = false;
            }
        }

        private static Node AddLine(Node row)
        {
            var line = row.Child("Line");
            line.Add(new LayoutElement { Ignored = true });
            line.Rect.Anchor(Vector2.UnitY, Vector2.One);
            (line.Rect.Left, line.Rect.Right, line.Rect.Top, line.Rect.Bottom) = (Inset, Inset, 0, -3);
            line.Add(new Image { Colour = Theme.Colour("LineColor"), TakesTouches = false });
            return line;
        }
    }
}
