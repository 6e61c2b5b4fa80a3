namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>Something that can be on or off for what a card stands for.</summary>
internal sealed record CardSwitch(string Icon, string Term, bool IsOn, Action<bool> Set);

/// <summary>Lies at the foot of an editor while one of its cards is up: what can be done with it.</summary>
internal sealed class CardTray : Component, IUiComponent, IPointerClick
{
    private const float Widest = 1100, Margin = 48, Picture = 222, SlideSeconds = 0.25f;

    private Node? tray;
    private Action? putDown;

    /// <summary>One for the whole editor, whichever of its lists the card belongs to.</summary>
    public static CardTray Of(Node within) => within.Above<DetailFrame>()!.Node.GetOrAdd<CardTray>();

    /// <param name="raised">Stays in view above the tray; its neighbours, too, if there is room.</param>
    /// <param name="letGo">A tap beside cards and tray puts the card down.</param>
    public void Show(Node raised, Action letGo, string title, string hintTerm, Func<Task<Texture?>> picture, IEnumerable<CardSwitch> switches, Action remove)
    {
        Hide();
        putDown = letGo;
        var card = tray = Node.Card("Card Tray", 12, 36);
        card.Rect.Pin(0.5f, 0, MathF.Min(Widest, Node.Rect.Width - 2 * Margin), 300, 0, Margin);
        card.Add(new SizeFitter { Vertical = Fit.Preferred });
        var head = card.Row("Head", 36);
        RecordPicture.Fill(head.Sized("Picture", Picture, Picture * 0.7f)).Show(card, picture);
        var words = head.Column("Words", 6);
        words.Add(new LayoutElement { MinimumWidth = 0, FlexibleWidth = 1 });
        var name = words.Say("Body", title);
        (name.Weight, name.Wraps, name.Shortens) = (600, false, true);
        if (hintTerm != "") words.Say("Caption", hintTerm, "SecondInkColor");
        BuildBin(head, remove);
        foreach (var choice in switches)
        {
            var toggle = card.SwitchRow(choice.Icon, choice.Term);
            toggle.IsEnabled = choice.IsOn;
            toggle.onEnable += () => choice.Set(true);
            toggle.onDisable += () => choice.Set(false);
        }
        card.Add(new CanvasGroup { Alpha = 0 }).FadeTo(1, SlideSeconds);
        Layout.Now(card.Rect);
        var frame = Node.Get<DetailFrame>()!;
        frame.CoverFoot(card.Rect.Height + 2 * Margin);
        frame.Reveal(raised.Above<TimebaseDynamicGridLayout>()!.Node);
        frame.Reveal(raised);
    }

    public void OnPointerClick(PointerEvent pointer)
    {
        if (tray is { } open && pointer.Hit is { } hit && !hit.IsInside(open) && hit.Above<TimebaseContentInfo>() == null) PutCardDown();
    }

    /// <summary>False when none is up.</summary>
    public bool PutCardDown()
    {
        if (tray is null) return false;
        putDown.Raise();
        return true;
    }

    private static void BuildBin(Node head, Action remove)
    {
        var bin = head.Sized("Button.Remove", 126, 126);
        var face = bin.Add(new RoundedImage { Colour = Theme.Colour("QuietFillColor"), Radii = new(63) });
        bin.Picture("trash-2", 60, Theme.Colour(ColorName.NotificationWarningColor)).Node.Rect.Pin(0.5f, 0.5f, 60, 60);
        bin.Add(new Button { Face = face }).Click += remove;
        bin.Called("Editor.Card.Remove");
    }

    public void Hide()
    {
        if (tray is null) return;
        tray.OrNull()?.Destroy();
        (tray, putDown) = (null, null);
        Node.Get<DetailFrame>()!.CoverFoot(0);
    }
}
