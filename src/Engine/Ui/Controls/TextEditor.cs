/*
 * Holds a text being edited, with its selection and undo history, apart from keys and drawing.
 * Moves and changes end in Select, which keeps both ends inside the text. Set and Replace first
 * call Remember, so that Undo can swap states between past and future. Text has to be assigned
 * before the caret, because Select clamps to the current length.
 */
using System.Globalization;

namespace Lumavo.Engine;

/// <summary>A text with a caret and a selection; moves by what people see as one character.</summary>
internal sealed class TextEditor
{
    private const int MostSteps = 200;

    /// <summary>
    /// The newest step is last. Each holds the text and caret to return to, not the selection.
    /// </summary>
    private readonly List<(string Text, int Caret)> past = [], future = [];
    private int caret, anchor;

    public string Text { get; private set; } = "";

    public int Caret { get => caret; set => Select(value, value); }

    public int First => Math.Min(caret, anchor);

    public int Count => Math.Abs(caret - anchor);

    public string Selected => Text.Substring(First, Count);

    public void Set(string text)
    {
        Remember();
        Text = text;
        Select(text.Length, text.Length);
    }

    /// <summary>What was done so far can no longer be undone.</summary>
    public void Forget()
    {
        past.Clear();
        future.Clear();
    }

    /// <summary>From the anchor, which stays, to the caret, which moves on.</summary>
    public void Select(int from, int to)
    {
        anchor = Math.Clamp(from, 0, Text.Length);
        caret = Math.Clamp(to, 0, Text.Length);
    }

    public void SelectAll() => Select(0, Text.Length);

    public void SelectWordAt(int place)
    {
        // In "one two", place 5 selects from 4 to 7; between two spaces nothing is selected.
        int from = place, to = place;
        while (from > 0 && char.IsLetterOrDigit(Text[from - 1])) from--;
        while (to < Text.Length && char.IsLetterOrDigit(Text[to])) to++;
        Select(from, to);
    }

    public void Replace(string with)
    {
        if (Count == 0 && with.Length == 0) return;
        Remember();
        int first = First;
        Text = Text.Remove(first, Count).Insert(first, with);
        Caret = first + with.Length;
    }

    /// <summary>Takes the last change back, or makes it again.</summary>
    public void Undo(bool again)
    {
        var (from, to) = again ? (future, past) : (past, future);
        if (from.Count == 0) return;
        // The present state goes to the other list, so the step can be reversed. Remember won't do
        // here, as it clears future.
        to.Add((Text, caret));
        (Text, var place) = from[^1];
        from.RemoveAt(from.Count - 1);
        Caret = place;
    }

    /// <summary>Deletes the selection, or from the caret to where that step leads.</summary>
    public void Delete(int direction, bool byWord)
    {
        // At an end of the text the move selects nothing, and Replace then returns without a
        // history step.
        if (Count == 0) Move(direction, byWord, selects: true);
        Replace("");
    }

    public void Move(int direction, bool byWord, bool selects)
    {
        if (Count > 0 && !selects)
        {
            Caret = direction < 0 ? First : First + Count;
            return;
        }
        MoveTo(byWord ? WordFrom(caret, direction) : StepFrom(caret, direction), selects);
    }

    public void MoveTo(int place, bool selects) => Select(selects ? anchor : place, place);

    private int StepFrom(int place, int direction)
    {
        if (direction > 0) return place >= Text.Length ? place : place + StringInfo.GetNextTextElementLength(Text, place);
        int before = 0;
        // Elements are measured forwards, so this walks from the start and keeps the last boundary
        // before place: with e, a combining accent and x, place 3 gives 2 and place 2 gives 0.
        for (int at = 0; at < place; at += StringInfo.GetNextTextElementLength(Text, at)) before = at;
        return before;
    }

    private int WordFrom(int place, int direction)
    {
        int at = place;
        bool IsWordAt(int index) => index >= 0 && index < Text.Length && char.IsLetterOrDigit(Text[index]);
        // Text[at] lies after the caret, Text[at - 1] before it. In "one, two" a step forward from
        // 3 passes comma, space and word to 8; one back from 8 stops at 5.
        int ahead = direction > 0 ? 0 : -1;
        while (at + ahead >= 0 && at + ahead < Text.Length && !IsWordAt(at + ahead)) at += direction;
        while (IsWordAt(at + ahead)) at += direction;
        return at;
    }

    private void Remember()
    {
        future.Clear();
        past.Add((Text, caret));
        if (past.Count > MostSteps) past.RemoveAt(0);
    }
}
