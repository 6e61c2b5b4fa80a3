/*
 * Declares the text fields of the interface, with their settings, the signals for beginning,
 * changing and ending an edit, and the reasons an edit can end with. RichTextField adds a minimum
 * height, a caret rectangle and a signal for its size to what TextField offers.
 */
using System.Numerics;

namespace Lumavo.Engine;

/// <summary>
/// The values are written out, so members can change places without changing their numbers.
/// </summary>
public enum EditEnd { Deselected = 0, Cancelled = 1, Done = 2, Next = 3, ByCode = 4 }

/// <summary>
/// Plain comes first and so is 0, which a field's Kind starts with; a member put before it would
/// become the default.
/// </summary>
public enum InputKind { Plain, Number, Email, Password, Multiline }

/// <summary>A line or box that takes typing from the real keyboard.</summary>
public class TextField : Control, IDrag
{
    public string Text { get; set; } = "";
    public string Placeholder { get; set; } = "";
    public InputKind Kind { get; set; }
    public int MaximumLength { get; set; }
    public TextGraphic? Label { get; set; }
    public bool IsEditing => throw new NotImplementedException();

    public Wired EditBegan { get; set; } = new();
    public Wired<string> ValueChanged { get; set; } = new();
    public Wired<(string Text, EditEnd Reason)> EditEnded { get; set; } = new();

    public void SetQuietly(string text) => throw new NotImplementedException();
    public void BeginEdit() => throw new NotImplementedException();
    public void EndEdit(EditEnd reason = EditEnd.ByCode) => throw new NotImplementedException();

    public override void OnPointerDown(PointerEvent press) => throw new NotImplementedException();
    public override void OnPointerUp(PointerEvent release) => throw new NotImplementedException();
    public virtual void OnDrag(PointerEvent drag) => throw new NotImplementedException();
}

/// <summary>A field that grows with its text and tells where its caret is.</summary>
public sealed class RichTextField : TextField
{
    public float MinimumHeight { get; set; }

    /// <summary>In screen pixels.</summary>
    public Rectangle Caret => throw new NotImplementedException();

    public Wired<Vector2> SizeChanged { get; set; } = new();
}
