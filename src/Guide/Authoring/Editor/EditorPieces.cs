/*
 * Builds the controls that the editor's views share, each under the node that the caller hands in,
 * and returns the component or node that the caller goes on with. Texts that no label translates
 * by itself, such as a placeholder or the options of a dropdown, go through TranslatedTexts, which
 * runs its action on enabling and again on each change of language. Once keeps its state in a
 * closure and guards the click of InkCapsule. The spinner turns by itself through Turning, as long
 * as it gets updates.
 */
using System.Numerics;

namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>Pieces that only the editor has.</summary>
internal static class EditorPieces
{
    /// <summary>What a capsule is wider than its words.</summary>
    public const float AroundCapsuleWords = 2 * CapsuleInset + CapsuleSign + CapsuleGap;

    private const float FieldHeight = 150;
    /// <summary>
    /// InkCapsule lays out its row with these same numbers, so AroundCapsuleWords comes to 2 * 42 +
    /// 60 + 24 = 168. EditorHead adds that to the width of the words to see whether they fit, so
    /// change the spacing here and not in InkCapsule alone.
    /// </summary>
    private const int CapsuleInset = 42, CapsuleSign = 60, CapsuleGap = 24;
    private const double DoubleClick = 0.4;

    /// <summary>Whoever clicks twice, as on a desktop, wants one thing more, not two.</summary>
    public static Action Once(Action add)
    {
        // Negative infinity makes the first difference infinite, so the first click gets through
        // however early it comes.
        double last = double.NegativeInfinity;
        return () =>
        {
            // Only clicks that got through are remembered. With clicks at 0, 0.3 and 0.5 seconds
            // the second is dropped, and the third counts because it is measured from 0, not from
            // 0.3.
            if (Clock.RealTime - last < DoubleClick) return;
            last = Clock.RealTime;
            add();
        };
    }

    /// <summary>A white field with a magnifying glass, and a cross while there is something to clear.</summary>
    public static TextField SearchField(this Node under, string placeholderTerm)
    {
        var row = under.Row("Search", 30, new Padding(48, 24, 0, 0));
        row.Add(new LayoutElement { MinimumWidth = 0, FlexibleWidth = 1, MinimumHeight = FieldHeight, PreferredHeight = FieldHeight });
        row.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(Pieces.ButtonRadius) });
        row.Picture("search", 54, Theme.Colour("ThirdInkColor"));
        var label = row.Say("Label", "");
        label.Wraps = false;
        // The label takes the width that glass and cross leave, and may shrink below the length of
        // its text, so a long search doesn't push the cross out of the row.
        label.Node.Add(new LayoutElement { MinimumWidth = 0, FlexibleWidth = 1, PreferredHeight = FieldHeight });
        var clear = row.Sized("Button.Clear", 102, FieldHeight);
        clear.Add(new TouchSurface());
        clear.Picture("x", 48, Theme.Colour("ThirdInkColor")).Node.Rect.Pin(0.5f, 0.5f, 48, 48);
        clear.Called("Editor.Card.Remove", label);
        clear.Active = false;
        var field = row.Add(new TextField { Label = label, PressedTint = Colour.White, Kind = InputKind.Plain });
        // The cross follows the length of the text at each change, so a single space is enough to
        // show it.
        field.ValueChanged += text => clear.Active = text.Length > 0;
        clear.Add(new Button()).Click += () =>
        {
            field.Text = "";
            field.GoOn();
        };
        // The term is looked up inside the action, not before it, so that each run gets the words
        // of the language that is current then.
        row.Add(new TranslatedTexts(() => field.Placeholder = Localisation.Translate(placeholderTerm)));
        return field;
    }

    /// <summary>All, or one kind.</summary>
    public static Dropdown TypeChoice(this Node under, IReadOnlyList<string> terms, Action changed)
    {
        var choice = under.Choice();
        choice.Node.Get<LayoutElement>()!.PreferredWidth = 460;
        choice.Node.Get<RoundedImage>()!.Colour = Theme.Colour("SurfaceColor");
        choice.Changed += _ => changed();
        choice.Node.Add(new TranslatedTexts(() =>
        {
            // This runs at each enabling and each change of language. Without clearing, three
            // terms would stand as six options after the second run.
            choice.Options.Clear();
            choice.Options.AddRange(terms.Select(term => Localisation.Translate(term)));
            // The choice is a place in the list. The terms keep their order, so the same place
            // means the same kind in the new language, and setting it again lets the caption
            // follow.
            choice.SetQuietly(choice.Value);
        }));
        return choice;
    }

    /// <summary>Stands faintly in the frame of what has no picture yet.</summary>
    public static Node NoPicture(Node frame)
    {
        const float size = 84;
        var sign = frame.Picture("image", size, Theme.Colour("ThirdInkColor").WithAlpha(0.35f)).Node;
        sign.Rect.Pin(0.5f, 0.5f, size, size);
        return sign;
    }

    /// <summary>Turns round while one waits.</summary>
    public static Node Spinner(this Node under)
    {
        var picture = under.Picture("loader-circle", 96, Theme.Colour("ThirdInkColor")).Node;
        picture.Rect.Pin(0.5f, 0.5f, 96, 96);
        picture.Add(new Turning());
        return picture;
    }

    /// <summary>The button at the top that adds: ink, with a plus.</summary>
    public static Button InkCapsule(this Node under, string name, string icon, Action click)
    {
        // Half of this height is the radius of the face, which makes the ends of the capsule
        // round.
        const float height = Pieces.RoundButtonSize;
        var node = under.Row(name, CapsuleGap, new Padding(CapsuleInset, 0), Alignment.MiddleCentre);
        node.Add(new LayoutElement { MinimumHeight = height, PreferredHeight = height });
        var face = node.Add(new RoundedImage { Colour = Theme.Colour(ColorName.ViewForegroundColor), Radii = new(height / 2) });
        var words = Theme.Colour("SurfaceColor");
        node.Picture(icon, CapsuleSign, words);
        var label = node.Say("Label", "");
        (label.Wraps, label.Colour, label.Weight) = (false, words, 600);
        var button = node.Add(new Button { Face = face, PressedTint = new(1.6f, 1.6f, 1.6f) });
        // Each capsule gets a guard of its own, so a click on one doesn't block another.
        button.Click += Once(click);
        return button;
    }

    /// <summary>For texts that are no labels: sets them again in each language.</summary>
    private sealed class TranslatedTexts(Action translate) : Component, IUiComponent
    {
        protected override void OnEnabled()
        {
            // Nothing is heard while disabled, so the action also runs at once here to catch up
            // with a language changed meanwhile.
            Localisation.Localised += translate;
            translate();
        }

        protected override void OnDisabled() => Localisation.Localised -= translate;
    }

    private sealed class Turning : Component, IUiComponent
    {
        private const float DegreesPerSecond = 300;

        /// <summary>
        /// Scaled by the time of the frame, so the speed doesn't hang on the frame rate: a whole
        /// turn takes 360 / 300 = 1.2 seconds.
        /// </summary>
        protected override void OnUpdate() => Node.LocalAngles += new Vector3(0, 0, -DegreesPerSecond * Clock.Delta);
    }
}
