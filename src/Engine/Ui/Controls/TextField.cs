using System.Globalization;
using System.Numerics;

namespace Lumavo.Engine;

public enum EditEnd { Deselected = 0, Cancelled = 1, Done = 2, Next = 3, ByCode = 4 }

public enum InputKind { Plain, Number, Email, Password, Multiline }

/// <summary>A line or box that takes typing from the real keyboard.</summary>
public class TextField : Control, IDrag, IDirectedDrag, ITypist
{
    private const float DoubleTap = 0.35f;
    private const float PlaceholderAlpha = 0.5f;

    private readonly TextEditor editor = new();
    private TextMarks? marks;
    private Timer? following;
    private string textBefore = "";
    private double lastTapAt = double.NegativeInfinity;
    private int pressedPlace;

    public string Text { get => editor.Text; set => Set(value, quietly: false); }

    /// <summary>Stands faintly in the empty field.</summary>
    public string Placeholder { get; set { field = value; Show(); } } = "";

    public InputKind Kind { get; set { field = value; Show(); } }

    /// <summary>For a short text of several lines: Enter ends it, and with Shift it begins a new line.</summary>
    public bool EndsWithEnter { get; set; }

    /// <summary>Enter leads to the next field.</summary>
    public bool EnterGoesOn { get; set; }

    /// <summary>Escape only ends the edit. Without it, what stood there before comes back.</summary>
    public bool KeepsWhatIsTyped { get; set; }

    /// <summary>In characters; 0 sets no limit.</summary>
    public int MaximumLength { get; set; }

    /// <summary>Shows the text; none takes the first one below the node.</summary>
    public TextGraphic? Label { get; set { field = value; Show(); } }

    public Colour CaretColour { get; set; } = Colour.Hex("#0E6F73");

    public bool IsEditing => Keys.Listener == this;

    public Wired EditBegan { get; set; } = new();
    public Wired<string> ValueChanged { get; set; } = new();
    public Wired<(string Text, EditEnd Reason)> EditEnded { get; set; } = new();

    /// <summary>Shows another text. While nobody writes here, its history begins anew: what stood here before belongs elsewhere.</summary>
    public void SetQuietly(string text)
    {
        Set(text, quietly: true);
        if (!IsEditing) editor.Forget();
    }

    /// <summary>Takes the keyboard, with the caret at the end.</summary>
    public void BeginEdit()
    {
        if (IsEditing || !IsInteractable || !IsActiveAndEnabled) return;
        Keys.Listener?.EndEdit(EditEnd.Deselected);
        Ui.Selected = Node;
        Keys.Listener = this;
        Keys.Typed += OnTyped;
        Keys.Struck += OnKey;
        Ui.SelectionChanged += OnSelectionChanged;
        Device.KeyboardHeightChanged += OnKeyboard;
        textBefore = Text;
        editor.Caret = Text.Length;
        if (Label.OrNull() is { } label) marks = TextMarks.On(label, CaretColour);
        Show();
        FollowCaret();
        EditBegan.Raise();
    }

    public void EndEdit(EditEnd reason = EditEnd.ByCode)
    {
        if (!IsEditing) return;
        Keys.Listener = null;
        Keys.Typed -= OnTyped;
        Keys.Struck -= OnKey;
        Ui.SelectionChanged -= OnSelectionChanged;
        Device.KeyboardHeightChanged -= OnKeyboard;
        marks?.Node.Destroy();
        marks = null;
        if (reason == EditEnd.Cancelled && !KeepsWhatIsTyped) Text = textBefore;
        Show();
        if (Ui.Selected == Node) Ui.Selected = null;
        EditEnded.Raise((Text, reason));
    }

    /// <summary>Whoever was writing, or has just emptied the field, goes on here, and the screen reader comes along.</summary>
    public void GoOn()
    {
        BeginEdit();
        Node.Get<ReaderElement>()?.Select();
    }

    /// <summary>A selection begins at the letter that was pressed, also when a list carries that away from under the finger.</summary>
    public override void OnPointerDown(PointerEvent press)
    {
        base.OnPointerDown(press);
        pressedPlace = CharacterAt(press.Position);
    }

    /// <summary>A finger that went on, to scroll a list or across the field, doesn't begin to edit.</summary>
    public override void OnPointerUp(PointerEvent release)
    {
        bool hasStayed = Vector2.Distance(release.Position, release.PressPosition) < Fingers.WidestTap;
        bool isTap = IsPressed && (!release.IsDragging || release.Dragged == Node && !IsEditing && hasStayed);
        base.OnPointerUp(release);
        if (!isTap) return;
        bool wasEditing = IsEditing;
        BeginEdit();
        if (!IsEditing) return;
        int place = CharacterAt(release.Position);
        if (wasEditing && Clock.RealTime - lastTapAt < DoubleTap) editor.SelectWordAt(place);
        else editor.Caret = place;
        lastTapAt = Clock.RealTime;
        Show();
        // What was touched is in view, and a second tap is meant for the same word.
        following?.Abort();
    }

    public virtual void OnDrag(PointerEvent drag)
    {
        if (!IsEditing) return;
        editor.Select(pressedPlace, CharacterAt(drag.Position));
        Show();
        // Only beyond the edge: else the next line would come under a finger that follows the last one.
        FollowCaret(linesAround: 0);
    }

    // Until it is edited, drags scroll the list around it.
    bool IDirectedDrag.TakesDrag(Axis axis) => IsEditing && (axis == Axis.Horizontal || Kind == InputKind.Multiline);

    protected override void OnEnabled()
    {
        Label ??= Node.Find<TextGraphic>(includeInactive: true);
        base.OnEnabled();
        Show();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        EndEdit(EditEnd.Deselected);
    }

    /// <summary>The caret in the space of its label.</summary>
    private protected Rectangle CaretInLabel => Label.OrNull()?.CaretAt(editor.Caret) ?? default;

    private protected virtual void OnTextChanged() { }

    private void Set(string text, bool quietly)
    {
        text = Accepted(text ?? "");
        if (text == Text) return;
        editor.Set(text);
        Tell(quietly);
    }

    private void Tell(bool quietly = false)
    {
        OnTextChanged();
        Show();
        if (!quietly) ValueChanged.Raise(Text);
    }

    private void OnSelectionChanged(Node? selected)
    {
        if (selected != Node) EndEdit(EditEnd.Deselected);
    }

    /// <summary>Once it has risen, it may hide the caret.</summary>
    private void OnKeyboard(float height) => Timers.After(Keyboard.Seconds, () => FollowCaret(), real: true);

    private void OnTyped(string typed)
    {
        var before = Text;
        int room = MaximumLength > 0 ? MaximumLength - Text.Length + editor.Count : int.MaxValue;
        editor.Replace(Cut(Clean(typed), room));
        if (Text == before) return;
        Tell();
        FollowCaret();
    }

    private void OnKey(Key key)
    {
        bool control = Keys.IsModifierHeld(Key.Control), shift = Keys.IsModifierHeld(Key.Shift);
        var (before, place) = (Text, editor.Caret);
        switch (key)
        {
            case Key.Escape: EndEdit(EditEnd.Cancelled); return;
            // Where it leads nowhere it ends nothing: the next letters would steer the device.
            case Key.Tab when Beside(shift ? -1 : 1) is { } field: LeaveFor(field); return;
            case Key.Enter when Kind != InputKind.Multiline || control || EndsWithEnter && !shift:
                if (EnterGoesOn) LeaveFor(Beside(1));
                else EndEdit(EditEnd.Done);
                return;
            case Key.Enter: OnTyped("\n"); return;
            case Key.Backspace: editor.Delete(-1, control); break;
            case Key.Delete: editor.Delete(1, control); break;
            case Key.Left: editor.Move(Ui.IsRightToLeft ? 1 : -1, control, shift); break;
            case Key.Right: editor.Move(Ui.IsRightToLeft ? -1 : 1, control, shift); break;
            case Key.Up: editor.MoveTo(LineFrom(1) ?? 0, shift); break;
            case Key.Down: editor.MoveTo(LineFrom(-1) ?? Text.Length, shift); break;
            case Key.Home: editor.MoveTo(0, shift); break;
            case Key.End: editor.MoveTo(Text.Length, shift); break;
            case Key.Z when control: editor.Undo(again: shift); break;
            case Key.A when control: editor.SelectAll(); break;
            case Key.C or Key.X when control && editor.Count > 0 && Kind != InputKind.Password:
                Clipboard.Text = editor.Selected;
                if (key == Key.X) editor.Replace("");
                break;
            case Key.V when control: OnTyped(Clipboard.Text); return;
            default: return;
        }
        if (Text != before) Tell();
        else Show();
        if (Text != before || editor.Caret != place) FollowCaret();
    }

    /// <summary>The lists around the field bring the caret into view, once the text has taken its room. While it rests they stay where they are.</summary>
    private void FollowCaret(int linesAround = 1)
    {
        following?.Abort();
        following = Timers.NextFrame(() => ShowCaret(linesAround));
    }

    private void ShowCaret(int linesAround)
    {
        if (!IsEditing || Label.OrNull() is not { } label) return;
        var caret = CaretInLabel;
        float around = linesAround * caret.Height;
        foreach (var list in ScrollView.Around(Node))
        {
            var lines = list.PlaceOf(label.Node, caret with { Y = caret.Y - around, Height = caret.Height + 2 * around });
            list.Reveal(lines with { Height = lines.Height + list.HiddenByKeyboard });
        }
    }

    /// <summary>The place one line above or below the caret, or none at the first or last.</summary>
    private int? LineFrom(int direction)
    {
        if (Kind != InputKind.Multiline || Label.OrNull() is not { } label) return null;
        var caret = CaretInLabel;
        int place = label.CharacterNear(new(caret.X, caret.Centre.Y + direction * caret.Height));
        return MathF.Abs(label.CaretAt(place).Centre.Y - caret.Centre.Y) < caret.Height / 2 ? null : place;
    }

    private int CharacterAt(Vector2 screenPoint) =>
        Label.OrNull() is { } label && Text.Length > 0 ? label.CharacterNear(HitTest.ToLocal(label.Node, screenPoint)) : Text.Length;

    private protected void Show()
    {
        if (Label.OrNull() is not { } label) return;
        label.Text = Text.Length == 0 ? Placeholder : Kind == InputKind.Password ? new string('•', Text.Length) : Text;
        label.Tint = Colour.White.WithAlpha(Text.Length == 0 ? PlaceholderAlpha : 1);
        if (Kind != InputKind.Multiline) label.Shortens = !IsEditing;
        label.Slide = SlideFor(label);
        marks?.Show(editor.First, editor.Count, editor.Caret);
    }

    /// <summary>How far a text that is too long has to move for its caret to be seen.</summary>
    private Vector2 SlideFor(TextGraphic label)
    {
        if (!IsEditing || Text.Length == 0) return Vector2.Zero;
        var room = label.Node.Rect.Local;
        var over = label.Measure(label.Text, room.Width) - room.Size;
        if (over.X <= 0 && over.Y <= 0) return Vector2.Zero;
        Node.GetOrAdd<Mask>();
        var caret = label.CaretAt(editor.Caret);
        var slide = label.Slide;
        slide.X += MathF.Max(0, room.X - caret.X) - MathF.Max(0, caret.Right - room.Right);
        slide.Y += MathF.Max(0, caret.Top - room.Top) - MathF.Max(0, room.Y - caret.Y);
        bool endsRight = label.Align switch
        {
            TextAlign.Start => Ui.IsRightToLeft,
            TextAlign.End => !Ui.IsRightToLeft,
            var align => align == TextAlign.Right,
        };
        slide.X = over.X <= 0 ? 0 : endsRight ? Math.Clamp(slide.X, 0, over.X) : Math.Clamp(slide.X, -over.X, 0);
        return over.Y <= 0 ? slide with { Y = 0 } : slide;
    }

    private string Accepted(string text) => MaximumLength > 0 ? Cut(text, MaximumLength) : text;

    /// <summary>What of the typed text this kind of field takes.</summary>
    private string Clean(string typed) => string.Concat(typed.Where(character => Kind switch
    {
        InputKind.Multiline => character == '\n' || !char.IsControl(character),
        InputKind.Number => char.IsAsciiDigit(character) || character is '-' or '.' or ',',
        InputKind.Email => !char.IsControl(character) && !char.IsWhiteSpace(character),
        _ => !char.IsControl(character),
    }));

    /// <summary>As many whole characters as there is room for.</summary>
    private static string Cut(string text, int room)
    {
        if (text.Length <= room) return text;
        int end = 0;
        while (end < text.Length && end + StringInfo.GetNextTextElementLength(text, end) is var next && next <= room) end = next;
        return text[..end];
    }

    /// <summary>The field that many places further on. What lies behind this one's canvas, or under a page on it, is out of reach.</summary>
    private TextField? Beside(int places)
    {
        var layer = Node.Above<Canvas>()?.Layer;
        var fields = Node.Root.FindAll<TextField>().FindAll(field => field == this
            || field.IsInteractable && field.IsActiveAndEnabled && field.Node.Above<Canvas>()?.Layer == layer && field.IsInReach);
        return fields.ElementAtOrDefault(fields.IndexOf(this) + places);
    }

    /// <summary>What only the keyboard hides, or has pushed off the screen, comes back when somebody writes there.</summary>
    private bool IsInReach =>
        ReaderSight.IsInReach(Node) || Pointer.HitTest(Pointer.ScreenPoint(Node)) is { } hit && (hit.IsInside(Node) || Keyboard.Holds(hit));

    private void LeaveFor(TextField? next)
    {
        EndEdit(EditEnd.Next);
        if (Keys.Listener is null) next?.GoOn();
    }
}
