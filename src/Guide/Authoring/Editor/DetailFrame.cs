using System.Numerics;

namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>
/// What the editor of an entry stands in: a column that scrolls. Where it covers what it was opened from, there is a way back above
/// it, with a title and room for a button.
/// </summary>
public sealed class DetailFrame : Component, IUiComponent
{
    private const int Margin = 60, Foot = 96;
    private const float TopHeight = 216;

    private Node top = null!;
    private UiRect area = null!;
    private ScrollView scroll = null!;

    /// <summary>What lies on the foot of the column.</summary>
    private float covered;

    /// <summary>For all that can be edited, from top to bottom.</summary>
    public Node Column { get; private set; } = null!;

    /// <summary>Short: "Scene 4".</summary>
    public TextGraphic Title { get; private set; } = null!;

    /// <summary>The end of the line at the top, for one round button.</summary>
    public Node Corner { get; private set; } = null!;

    /// <summary>For the root of a template that <see cref="AbstractOrganizer.OpenDetailView"/> opens.</summary>
    public static DetailFrame Build(Node root)
    {
        root.Rect.Fill();
        root.Add(new Image { Colour = Theme.Colour(ColorName.ViewBackgroundColor) });
        var frame = new DetailFrame();

        frame.top = root.Row("Top", 24);
        frame.top.Rect.Anchor(Vector2.UnitY, Vector2.One);
        frame.top.Rect.Pivot = new(0.5f, 1);
        (frame.top.Rect.SizeDelta, frame.top.Rect.Anchored) = (new(0, TopHeight), Vector2.Zero);
        frame.top.RoundButton("arrow-left", () => root.Get<StackedView>()!.PopView());
        frame.Title = frame.top.Say("Body", "");
        (frame.Title.Align, frame.Title.Weight, frame.Title.Wraps, frame.Title.Shortens) = (TextAlign.Centre, 600, false, true);
        frame.Title.Node.Add(new LayoutElement { MinimumWidth = 0, FlexibleWidth = 1 });
        frame.Corner = frame.top.Row("Corner");
        frame.Corner.Add(new LayoutElement { MinimumWidth = Pieces.RoundButtonSize });

        var view = root.Child("Area");
        frame.area = view.Rect;
        view.Add(new TouchSurface());
        view.Add(new Mask());
        frame.Column = view.Column("Column", 48, new Padding(0, 0, 0, Foot));
        frame.Column.Rect.Anchor(Vector2.UnitY, Vector2.One);
        frame.Column.Rect.Pivot = new(0.5f, 1);
        frame.Column.Rect.OffsetMin = frame.Column.Rect.OffsetMax = Vector2.Zero;
        frame.Column.Add(new SizeFitter { Vertical = Fit.Preferred });
        frame.scroll = view.Add(new ScrollView { Content = frame.Column.Rect, Viewport = view.Rect });
        return root.Add(frame);
    }

    protected override void OnStarted() => Arrange();

    protected override void OnRectChanged() => Arrange();

    /// <summary>Turned upright, a tablet has no room for the list beside it.</summary>
    private void Arrange()
    {
        bool coversList = Node.Above<AbstractOrganizer>() is { HasRoomBeside: false };
        top.Active = coversList || Node.Get<StackedView>()?.previousView?.Get<StackedView>() is { previousView: not null };
        area.Fill(0, 0, top.Active ? TopHeight : 0, 0);
        int margin = coversList ? Margin : 0;
        top.Get<HorizontalLayout>()!.Padding = new(margin, 0);
        Column.Get<VerticalLayout>()!.Padding = new(margin, margin, 0, Foot + (int)covered);
    }

    /// <summary>The column can be scrolled above what covers its foot.</summary>
    public void CoverFoot(float height)
    {
        covered = height;
        Arrange();
        Layout.Now(Column.Rect);
    }

    /// <summary>Scrolls so far that this part is seen above what covers the foot.</summary>
    public void Reveal(Node part)
    {
        var place = scroll.PlaceOf(part, part.Rect.Local);
        scroll.Reveal(place with { Height = place.Height + covered });
    }
}
