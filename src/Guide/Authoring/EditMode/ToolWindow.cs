namespace Lumavo.UI.GuideMode.EditTools;

/// <summary>A card with tools over the camera view: dragged by its title, sized at its corner.</summary>
public sealed class ToolWindow
{
    public const float Width = 950;

    /// <summary>From the upper edge, below the toolbar.</summary>
    private const float BelowBar = -216;

    public required PanelHandler Panel { get; init; }
    public required TextGraphic Title { get; init; }
    public required TextGraphic Subtitle { get; init; }

    /// <param name="fill">Puts the tools below the title.</param>
    public static ToolWindow Build(Node root, string name, positionEnum place, Action<Node> fill)
    {
        var card = root.Card(name, 30);
        card.Rect.SizeDelta = new(Width, Width);
        card.Add(new SizeFitter { Vertical = Fit.Preferred });
        card.Active = false;
        var panel = new PanelHandler { defaultPosition = (place, new(0, BelowBar)), minimumWidth = Width };

        var head = card.Row("Title", 24);
        head.Add(new TouchSurface());
        head.Add(new WindowTitle(panel));
        var bar = head.Child("Grab Bar");
        bar.Add(new LayoutElement { Ignored = true });
        bar.Rect.Pin(0.5f, 1, 108, 12, 0, 27);
        bar.Add(new RoundedImage { Colour = Theme.Colour(ColorName.SlidingToggleDisabledBackgroundColor), Radii = new(6), TakesTouches = false });
        var words = head.Column("Words", 0);
        words.Add(new LayoutElement { FlexibleWidth = 1, MinimumWidth = 0, PreferredWidth = 0 });
        var title = words.Say("Body", "");
        (title.Weight, title.Wraps) = (600, false);
        var subtitle = words.Say("Caption", "");
        var fold = ToolFace.InRow(head, "Button.Fold", "chevron-up", null, 108, () => panel.FoldOut(false));
        fold.Node.Rect.Pivot = new(0.5f, 0.5f);

        fill(card);
        card.Add(panel);
        WindowCorner.Build(card, panel);
        return new() { Panel = panel, Title = title, Subtitle = subtitle };
    }

    /// <summary>Lets a tool of the toolbar fold the window, and show whether it is open.</summary>
    public void OpenBy(ToolFace tool)
    {
        tool.Button.Click += () => Panel.FoldOut(!Panel.isOpen);
        Panel.OnViewOpened += () => tool.IsOn = true;
        Panel.OnViewClosed += () => tool.IsOn = false;
    }
}
