/*
 * Keeps the index of the chosen option and mirrors that option's text into a caption. Both ways of
 * setting it run through one method that clamps, stores, updates the caption and only then, unless
 * quiet, raises the change event.
 */
namespace Lumavo.Engine;

/// <summary>One of several options, chosen from a list that opens over everything.</summary>
public sealed class Dropdown : Control, IPointerClick
{
    private int value;

    public List<string> Options { get; } = [];

    public int Value { get => value; set => Set(value, quietly: false); }
    public TextGraphic? Caption { get; set { field = value; Show(); } }
    public Wired<int> Changed { get; set; } = new();
    public bool IsOpen => throw new NotImplementedException();

    public void SetQuietly(int to) => Set(to, quietly: true);

    public void Open() => throw new NotImplementedException();

    public void Close() => throw new NotImplementedException();

    public void OnPointerClick(PointerEvent pointer)
    {
        if (IsInteractable) Open();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Show();
    }

    private void Set(int to, bool quietly)
    {
        // An index out of range is pulled in: with three options 7 becomes 2, with none every
        // value becomes 0.
        to = Math.Clamp(to, 0, Math.Max(0, Options.Count - 1));
        if (to == value) return;
        value = to;
        Show();
        if (!quietly) Changed.Raise(value);
    }

    private void Show()
    {
        if (Caption.OrNull() is { } caption && value < Options.Count) caption.Text = Options[value];
    }
}
