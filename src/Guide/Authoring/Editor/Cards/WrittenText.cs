namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>
/// A text of a record, written where it stands and in the language named beside it. Each letter is stored; everybody else reads the
/// text once the author has finished.
/// </summary>
public sealed class WrittenText : Component, IUiComponent
{
    private const float LeastHeight = 78;

    private string captionTerm = "", placeholderTerm = "";
    private TextGraphic caption = null!;
    private RichTextField field = null!;
    private Node clearButton = null!;
    private string key = "", language = "";
    private string? heldKey;
    private Action<string> keepKey = static _ => { };

    /// <summary>In which something was written that others haven't read yet.</summary>
    private DataRoot? changedTour;

    private static DatabaseManager Database => Global.Instance.databaseManager;

    /// <summary>The author has finished, and the text is another one than before. A tour that has made room for another one has it already.</summary>
    public event Action? OnWritten;

    /// <param name="fill">The box's colour, which has to stand out from what it lies on.</param>
    public static WrittenText Build(Node under, string captionTerm, string placeholderTerm, string fill)
    {
        var box = under.Column(captionTerm, 6, new Padding(42, 42, 30, 36));
        box.Add(new RoundedImage { Colour = Theme.Colour(fill), Radii = new(Pieces.PictureRadius) });
        var head = box.Row("Head");
        var text = new WrittenText { captionTerm = captionTerm, placeholderTerm = placeholderTerm, caption = head.Say("Caption", "", "ThirdInkColor") };
        text.caption.Wraps = false;
        text.caption.Node.Add(new LayoutElement { MinimumWidth = 0, FlexibleWidth = 1 });
        text.clearButton = head.Sized("Button.Clear", 84, 66);
        text.clearButton.Add(new TouchSurface());
        text.clearButton.Picture("x", 45, Theme.Colour("ThirdInkColor")).Node.Rect.InReadingOrder().Pin(1, 0.5f, 45, 45);
        text.clearButton.Add(new Button()).Click += text.Clear;
        text.clearButton.Called("Editor.Card.Remove", text.caption);

        var label = box.Write("Body");
        label.Place = TextPlace.Top;
        label.Node.Add(new LayoutElement { MinimumHeight = LeastHeight });
        // The whole box is the field: whoever touches its name or its edge wants to write, too.
        text.field = box.Add(new RichTextField
        {
            Label = label, CaretColour = Theme.Colour("WayColor"), PressedTint = Colour.White, Kind = InputKind.Multiline, KeepsWhatIsTyped = true,
        });
        text.caption.Names(text.field);
        box.Add(new Border { Width = 0 }).FramesWritingIn(text.field);
        text.field.ValueChanged += text.Type;
        text.field.EditEnded += _ => text.Finish();
        return box.Add(text);
    }

    /// <summary>
    /// Shows the text of the term that the record holds; a record without one gets the next key with the first letter. Writing may
    /// move a text to another term, too, which the record then has to keep.
    /// </summary>
    public void Show(string term, string nextKey, Action<string> keepKey)
    {
        heldKey = term;
        (key, this.keepKey) = (string.IsNullOrWhiteSpace(term) ? nextKey : term, keepKey);
        Read();
    }

    protected override void OnEnabled()
    {
        Localisation.Localised += Read;
        Read();
    }

    protected override void OnDisabled()
    {
        Localisation.Localised -= Read;
        Finish();
    }

    /// <summary>While somebody writes, the caret stays where it is. Another language is another text, with a history of its own.</summary>
    private void Read()
    {
        bool isOther = language != Localisation.CurrentCode;
        if (isOther) field.EndEdit();
        language = Localisation.CurrentCode;
        caption.Text = LanguageNames.Mark(captionTerm);
        field.Placeholder = Localisation.Translate(placeholderTerm);
        string text = RecordTerms.TextOf(key);
        if (!field.IsEditing && (isOther || text != field.Text)) field.SetQuietly(text);
        clearButton.Active = field.Text != "";
    }

    private void Type(string text)
    {
        clearButton.Active = text != "";
        changedTour = Database.dataRoot;
        key = RecordTerms.TypeText(key, text);
        if (key == heldKey) return;
        heldKey = key;
        keepKey(key);
        Database.KeepEdit();
    }

    private void Clear()
    {
        field.Text = "";
        if (!field.IsEditing) Finish();
        field.GoOn();
    }

    /// <summary>Every letter is stored already, so nothing is left to do when the program ends.</summary>
    private void Finish()
    {
        if (changedTour is not { } tour || !Global.isInstantiated) return;
        changedTour = null;
        RecordTerms.Publish();
        if (tour == Database.dataRoot) OnWritten.Raise();
    }
}
