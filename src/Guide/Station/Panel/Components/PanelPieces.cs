/*
 * Builds the small controls and texts that the sheet's components share. The first class holds
 * extensions that hang new nodes under a given node and return the node or its label, so that the
 * caller can rename it or add to it. The other two turn values into text without keeping any
 * state.
 */
namespace Lumavo.UI.Panels.POIPanel.Components;

/// <summary>Pieces that only the sheet uses.</summary>
internal static class PanelPieces
{
    public static Node Round(this Node under, string icon, float size, string fill, Colour ink, Action click)
    {
        // Named after its icon; a caller who needs another name sets it on the returned node, as
        // the player does for its steps.
        var node = under.Sized("Button." + icon, size, size);
        // Half the size as radius makes a full circle: 126 wide gives 63.
        var face = node.Add(new RoundedImage { Colour = Theme.Colour(fill), Radii = new(size / 2) });
        var picture = node.Picture(icon, size * 0.45f, ink);
        picture.Node.Rect.Pin(0.5f, 0.5f, size * 0.45f, size * 0.45f);
        node.Add(new Button { Face = face }).Click += click;
        node.Add(new ReaderElement { Text = Global.Instance.GetTermTranslationOrEmpty("Reader." + icon) });
        return node;
    }

    public static Node Pill(this Node under, string termOrText, Action click)
    {
        var node = under.Row(termOrText, padding: new Padding(42, 24), alignment: Alignment.MiddleCentre);
        node.Add(new LayoutElement { MinimumWidth = 156, MinimumHeight = 96 });
        // PlaybackSpeed looks up this RoundedImage and the label below by type to recolour them,
        // so both have to stay findable from the returned node.
        var face = node.Add(new RoundedImage { Colour = Theme.Colour("QuietFillColor"), Radii = new(60) });
        var label = node.Say("Caption", termOrText, "SecondInkColor");
        label.Weight = 600;
        label.Wraps = false;
        node.Add(new Button { Face = face }).Click += click;
        return node;
    }

    /// <summary>Ends in dots where there is no more room.</summary>
    public static Label OneLine(this Node under, string textClass, string termOrText, int weight = 0)
    {
        var label = under.Write(textClass);
        label.SetTerm(termOrText);
        label.Wraps = false;
        label.Shortens = true;
        // At 0 the weight of the text class stays.
        if (weight > 0) label.Weight = weight;
        return label;
    }
}

/// <summary>Short facts after each other on one line; what nobody knows is left out.</summary>
internal static class FactLine
{
    /// <summary>
    /// Empty facts go before the joining, so no dot is left over: "" and "4:07" give just "4:07",
    /// and nothing but empty ones gives "".
    /// </summary>
    public static string Of(params IEnumerable<string> facts) => string.Join(" · ", facts.Where(fact => fact != ""));
}

/// <summary>A stretch of time as players write it.</summary>
public static class TimeText
{
    /// <summary>"4:07", or "01h 02:03" from an hour on.</summary>
    public static string Of(float seconds)
    {
        // Rounds to milliseconds, then cuts to whole seconds: 59.9 reads 0:59, 59.9996 reads 1:00.
        // Negative times read 0:00.
        var span = TimeSpan.FromMilliseconds(Math.Max(0, Math.Round(seconds * 1000.0)));
        return span.Hours == 0
            ? FormattableString.Invariant($"{span.Minutes:D1}:{span.Seconds:D2}")
            : FormattableString.Invariant($"{span.Hours:D2}h {span.Minutes:D2}:{span.Seconds:D2}");
    }
}
