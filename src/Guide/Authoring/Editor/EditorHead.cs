using System.Numerics;

namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>The line at the top of the editor: the way back, in which language one writes, and what adds to the page.</summary>
internal sealed class EditorHead : Component, IUiComponent
{
    public const float Height = Pieces.RoundButtonSize;

    private const float Gap = 42, GapOnPhone = 24;

    /// <summary>So much smaller the title's letters may be before it stays away.</summary>
    private const float SmallTitle = 0.85f;

    private RichLabel title = null!;
    private LayoutElement titleRoom = null!;
    private TextGraphic adding = null!;
    private Node addButton = null!, language = null!;
    private float end, roomToAdd;

    public static EditorHead Build(Node under, Action back, Action add)
    {
        var row = under.Row("Head", Gap);
        row.RoundButton("arrow-left", back);
        var title = row.Say("Title", "Editor.Title");
        title.Wraps = false;
        var head = new EditorHead { title = title, titleRoom = title.Node.Add(new LayoutElement()), language = LanguageChip.Build(row) };
        row.Child("Space").Add(new LayoutElement { FlexibleWidth = 1 });
        head.addButton = row.InkCapsule("Button.AddContent", "plus", add).Node;
        head.adding = head.addButton.Find<RichLabel>()!;
        head.addButton.Active = false;
        row.Add(head);
        row.Add(new LetterWatch(_ => head.ShowWords()));
        return head;
    }

    protected override void OnEnabled() => Localisation.Localised += ShowWords;

    protected override void OnDisabled() => Localisation.Localised -= ShowWords;

    /// <summary>None where nothing can be added.</summary>
    public void Offer(string? addTerm)
    {
        addButton.Active = addTerm != null;
        adding.SetTerm(addTerm);
        ShowWords();
    }

    /// <summary>A phone has room for a plus without words, and so have long words in large letters.</summary>
    /// <param name="pages">How wide the names of the pages are that stand in the middle of the same line; 0 where they have one of their own.</param>
    /// <returns>How far they keep from the middle, where the language reaches into it.</returns>
    public float Arrange(float margin, float top, bool isPhone, float pages)
    {
        var rect = Node.Rect;
        rect.Anchor(Vector2.UnitY, Vector2.One);
        rect.Pivot = new(0.5f, 1);
        (rect.SizeDelta, rect.Anchored) = (new(-2 * margin, Height), new(0, -top));
        bool hasOwnLine = pages == 0;
        title.Apply(Theme.Text(hasOwnLine ? "Body" : "Title").Style);
        title.Weight = Math.Max(600, title.Weight);
        title.AutomaticSize = (title.Size * SmallTitle, title.Size);
        float gap = Node.Get<HorizontalLayout>()!.Spacing = hasOwnLine ? GapOnPhone : Gap;
        end = hasOwnLine ? rect.Width - Pieces.RoundButtonSize - gap : (rect.Width - pages) / 2;
        float aside = MathF.Max(0, WidthWithoutTitle - end);
        roomToAdd = isPhone ? 0 : end - aside - gap;
        ShowWords();
        return aside;
    }

    private float WidthWithoutTitle => Pieces.RoundButtonSize + language.Get<LayoutElement>()!.PreferredWidth + 2 * Node.Get<HorizontalLayout>()!.Spacing;

    /// <summary>Large letters and long words leave the room to what can be pressed.</summary>
    private void ShowWords()
    {
        float room = end - WidthWithoutTitle - Node.Get<HorizontalLayout>()!.Spacing;
        float wanted = WidthOf(title, Localisation.Translate("Editor.Title"));
        title.Node.Active = wanted * SmallTitle <= room;
        titleRoom.MinimumWidth = titleRoom.PreferredWidth = MathF.Min(wanted, room);
        adding.Node.Active = WidthOf(adding, adding.Text) + EditorPieces.AroundCapsuleWords <= roomToAdd;
    }

    /// <summary>What is hidden may not know the letters' size yet.</summary>
    private static float WidthOf(TextGraphic label, string text) => label.Measure(text).X / label.Enlargement * NativeFontSettings.GetFontScale();
}
