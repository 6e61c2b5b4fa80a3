namespace Lumavo.Engine;

/// <summary>
/// Something that the reader speaks as one. Texts and controls get theirs when the reader first comes by;
/// added by hand it gives a name, or joins all the words below its node.
/// </summary>
public sealed class ReaderElement : Component
{
    /// <summary>None speaks the words below the node.</summary>
    public string Text { get => field.Length == 0 && NamedBy.OrNull() is { } label ? ReaderWords.PlainText(label) : field; set; } = "";

    /// <summary>The label that stands beside it: its words are said with this element, and not once more by themselves.</summary>
    public TextGraphic? NamedBy
    {
        get;
        set
        {
            field = value;
            if (value is not null) value.Node.GetOrAdd<ReaderElement>().IsSilent = true;
        }
    }

    /// <summary>The label that stands below the name and says what it is just now: "Name of the place, The first ship".</summary>
    public TextGraphic? Shows { get; set; }

    /// <summary>Never read by itself: something else says what it shows.</summary>
    public bool IsSilent { get; set; }

    /// <summary>One of several, and the one that holds.</summary>
    public bool IsChosen { get; set; }

    /// <summary>"1:12" is a minute and twelve seconds here, not the time of day.</summary>
    public bool TellsLength { get; init; }

    /// <summary>For what has no looks of its own: it can be reached as long as this page is in front.</summary>
    public Node? ReachedOn { get; init; }

    /// <summary>Name, kind and state.</summary>
    public string Spoken => ReaderWords.Of(this);

    /// <summary>Words to hear, nothing to press.</summary>
    public bool IsLabel => Node.Get<Control>() is null;

    /// <summary>Takes the reader's focus and speaks; what has the focus already speaks only with <paramref name="repeat"/>.</summary>
    public void Select(bool repeat = false)
    {
        if (!ScreenReader.IsActive || !IsActiveAndEnabled || ScreenReader.Focused == this && !repeat) return;
        ScreenReader.Focus(this);
    }
}

/// <summary>Switched off, it keeps the reader out of everything below it.</summary>
public sealed class ReaderGroup : Component;
