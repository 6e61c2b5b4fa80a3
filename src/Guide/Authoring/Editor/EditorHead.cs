using System.Numerics;

namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>The line at the top of the editor: the way back, in which language one writes, and what adds to the page.</summary>
internal sealed class EditorHead : Component, IUiComponent
{
    public const float Height = Pieces.RoundButtonSize;

    private const float Gap = 42, GapOnPhone = 24, WidthWithTitle = 3000, MostWithTitle = 1.3f;

    private RichLabel title = null!;
    private TextGraphic adding = null!;
    private Node addButton = null!;
    private bool hasOwnLine;

    public static EditorHead Build(Node under, Action back, Action add)
    {
        var row = under.Row("Head", Gap);
        row.RoundButton("arrow-left", back);
        var title = row.Say("Title", "Editor.Title");
        title.Wraps = false;
        LanguageChip.Build(row);
        var head = new EditorHead { title = title };
        row.Child("Space").Add(new LayoutElement { FlexibleWidth = 1 });
        head.addButton = row.InkCapsule("Button.AddContent", "plus", add).Node;
        head.adding = head.addButton.Find<RichLabel>()!;
        head.addButton.Active = false;
        row.Add(head);
        row.Add(new LetterWatch(head.ShowTitle));
        return head;
    }

    /// <summary>None where nothing can be added.</summary>
    public void Offer(string? addTerm)
    {
        addButton.Active = addTerm != null;
        adding.SetTerm(addTerm);
    }

    /// <summary>A phone has room for a plus without words. Where the pages stand in the same line, the language may need the title's.</summary>
    public void Arrange(float margin, float top, bool isPhone, bool hasOwnLine)
    {
        var rect = Node.Rect;
        rect.Anchor(Vector2.UnitY, Vector2.One);
        rect.Pivot = new(0.5f, 1);
        (rect.SizeDelta, rect.Anchored) = (new(-2 * margin, Height), new(0, -top));
        title.Apply(Theme.Text(hasOwnLine ? "Body" : "Title").Style);
        title.Weight = Math.Max(600, title.Weight);
        Node.Get<HorizontalLayout>()!.Spacing = hasOwnLine ? GapOnPhone : Gap;
        adding.Node.Active = !isPhone;
        this.hasOwnLine = hasOwnLine;
        ShowTitle(NativeFontSettings.GetFontScale());
    }

    /// <summary>Large letters leave room for what can be pressed.</summary>
    private void ShowTitle(float letters) => title.Node.Active = hasOwnLine ? letters <= MostWithTitle : Node.Rect.Width > WidthWithTitle;
}
