/*
 * Lets one string be picked from Options and shows it in a caption. A click builds an OptionList
 * under the outermost canvas, which creates its rows once, from the options as they stand then. A
 * row hands its index back through Value, which clamps it, raises Changed if it differs and
 * refreshes the caption; then the row closes the list. Options reports no changes, so fill it
 * before setting a value and set the value again after altering it.
 */
using System.Numerics;

namespace Lumavo.Engine;

/// <summary>One of several options, chosen from a list that opens over everything.</summary>
public sealed class Dropdown : Control, IPointerClick
{
    private int value;
    private OptionList? list;

    public List<string> Options { get; } = [];

    public int Value { get => value; set => Set(value, quietly: false); }

    /// <summary>Shows the chosen option.</summary>
    public TextGraphic? Caption { get; set { field = value; Show(); } }

    public Wired<int> Changed { get; set; } = new();
    public bool IsOpen => list.Exists();

    /// <summary>How the list looks.</summary>
    public Colour ListColour { get; set; } = Colour.White;
    public Colour TextColour { get; set; } = Colour.Hex("#16232E");
    public Colour ChosenColour { get; set; } = Colour.Hex("#0E6F73");

    public void SetQuietly(int to) => Set(to, quietly: true);

    /// <summary>
    /// Doesn't look at IsInteractable, which OnPointerClick checks, so code can open the list of a
    /// control that is switched off for touches.
    /// </summary>
    public void Open()
    {
        if (IsOpen || Options.Count == 0 || !IsActiveAndEnabled || Node.Above<Canvas>() is not { } canvas) return;
        while (canvas.Node.Parent?.Above<Canvas>() is { } outer) canvas = outer;
        list = canvas.Node.Child("Options").Add(new OptionList(this));
    }

    public void Close()
    {
        list.OrNull()?.FadeAway();
        // Forgotten at once, so IsOpen is already false while the old card still fades out.
        list = null;
    }

    public void OnPointerClick(PointerEvent pointer)
    {
        if (IsInteractable) Open();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Show();
    }

    /// <summary>
    /// The list hangs below the outermost canvas, not below this node, so it has to be closed
    /// explicitly.
    /// </summary>
    protected override void OnDisabled()
    {
        base.OnDisabled();
        Close();
    }

    /// <summary>
    /// Clamps to the options: with three of them 7 becomes 2, with none everything becomes 0.
    /// Changed is raised before the caption is refreshed, so handlers see the new value but the old
    /// text; if one sets another value, the last Show still displays the latest.
    /// </summary>
    private void Set(int to, bool quietly)
    {
        to = Math.Clamp(to, 0, Math.Max(0, Options.Count - 1));
        if (to != value)
        {
            value = to;
            if (!quietly) Changed.Raise(value);
        }
        Show();
    }

    private void Show()
    {
        // With no options, or fewer than the value needs, the caption keeps its text.
        if (Caption.OrNull() is { } caption && value < Options.Count) caption.Text = Options[value];
    }
}

/// <summary>The open list of a drop-down: a card beside it that a touch anywhere closes.</summary>
internal sealed class OptionList(Dropdown owner) : Component, IUiComponent, IPointerClick
{
    private const float RowHeight = 132, Radius = 48, Margin = 24, Gap = 12, Inset = 48, Seconds = 0.2f;

    // Above all canvases of the app.
    private const int Topmost = 30000;

    private CanvasGroup? group;

    public void OnPointerClick(PointerEvent pointer) => owner.Close();

    public void FadeAway()
    {
        // Lets touches through during the fade, before the node is destroyed.
        group!.BlocksInput = false;
        group.FadeTo(0, Seconds / 2).WhenDone(Node.Destroy);
    }

    protected override void OnCreated()
    {
        Node.Rect.Fill();
        Node.Add(new LayoutElement { Ignored = true });
        Node.Add(new Canvas { SortOrder = Topmost });
        Node.Add(new TouchSurface());
        Node.Add(new ClosesByEscape(owner.Close));
        group = Node.Add(new CanvasGroup { Alpha = 0 });
        group.FadeTo(1, Seconds);

        var card = Node.Child("Card");
        card.Add(new RoundedImage { Colour = owner.ListColour, Radii = new(Radius) });
        card.Add(new Shadow());
        // Must come before the scrolling below, which reads the view's height and so depends on
        // the card's size.
        PlaceBeside(owner.Node, card.Rect);
        var view = card.Child("View");
        view.Rect.Fill();
        view.Add(new Mask { Radii = new(Radius) });
        var content = view.Child("Content");
        content.Rect.Anchor(new(0, 1), Vector2.One);
        content.Rect.Pivot = new(0.5f, 1);
        content.Rect.SizeDelta = new(0, owner.Options.Count * RowHeight + 2 * Margin);
        content.Rect.Anchored = Vector2.Zero;
        for (int i = 0; i < owner.Options.Count; i++) AddRow(content, i);
        var scroll = view.Add(new ScrollView { Content = content.Rect, Elastic = content.Rect.Height > view.Rect.Height });
        // Centres the chosen row as far as the ends allow. In a view 600 high, value 5 of 10 gives
        // 24 + 5.5 * 132 - 300 = 450, within the limit of 1368 - 600 = 768; value 0 gives -210,
        // clamped to 0.
        float chosen = Margin + (owner.Value + 0.5f) * RowHeight - view.Rect.Height / 2;
        scroll.Offset = new(0, Math.Clamp(chosen, 0, MathF.Max(0, content.Rect.Height - view.Rect.Height)));
    }

    /// <summary>Below the drop-down, or above it when there is more room.</summary>
    private void PlaceBeside(Node field, UiRect card)
    {
        var screen = Node.Rect.Local;
        var corners = field.Rect.WorldCorners;
        var low = Node.ToLocal(corners[0]);
        var high = Node.ToLocal(corners[2]);
        float wanted = owner.Options.Count * RowHeight + 2 * Margin;
        float below = low.Y - screen.Y - Gap - Margin, above = screen.Top - high.Y - Gap - Margin;
        // Below wins whenever the whole list fits there. Five options want 708: with 500 below and
        // 900 above the card goes above at full height; with 400 above it stays below, cut to 500,
        // and scrolls.
        bool isBelow = below >= wanted || below >= above;
        card.Anchor(Vector2.Zero, Vector2.Zero);
        card.Pivot = new(0, isBelow ? 1 : 0);
        card.SizeDelta = new(high.X - low.X, MathF.Min(wanted, isBelow ? below : above));
        card.Anchored = new Vector2(low.X, isBelow ? low.Y - Gap : high.Y + Gap) - screen.Position;
    }

    private void AddRow(Node content, int index)
    {
        bool isChosen = index == owner.Value;
        var row = content.Child("Option " + index);
        row.Rect.Anchor(new(0, 1), Vector2.One);
        row.Rect.Pivot = new(0.5f, 1);
        row.Rect.SizeDelta = new(0, RowHeight);
        // Counted down from the content's top edge: row 2 starts at -24 - 264 = -288.
        row.Rect.Anchored = new(0, -Margin - index * RowHeight);
        row.Add(new Image { Colour = owner.ListColour });
        row.Add(new Button()).Click += () =>
        {
            owner.Value = index;
            owner.Close();
        };
        var label = row.Child("Text");
        label.Rect.Fill(Inset, Inset, 0, 0);
        label.Add(new Label
        {
            Text = owner.Options[index], Weight = isChosen ? 600 : 400, TakesTouches = false,
            Colour = isChosen ? owner.ChosenColour : owner.TextColour, Wraps = false, Shortens = true,
        });
    }
}
