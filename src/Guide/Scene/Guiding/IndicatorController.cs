/*
 * Draws a round badge and a word beside it, but decides nothing itself: its owner sets place,
 * opacity, picture, distance and side. Build assembles the nodes and starts with the badge
 * invisible. The picture and the distance share the same spot, and SetThumbnail chooses between
 * them. LookTowards picks the word and moves it to the side of the badge away from the edge.
 */
using System.Numerics;

namespace Lumavo.AR;

/// <summary>A round badge that shows what to turn to, or how far away it is, with a word about the side.</summary>
public sealed class IndicatorController(CanvasGroup group, RawImage thumbnail, TextGraphic distance, Node textBox) : Component
{
    private const float Size = 216, Rim = 12, textMargin = 36;

    private const string lookUpTerm = "DirectionIndicatorUp", lookRightTerm = "DirectionIndicatorRight";
    private const string lookDownTerm = "DirectionIndicatorDown", lookLeftTerm = "DirectionIndicatorLeft";

    /// <summary>
    /// The term that LookTowards set last, so that the text is only touched when the side changes.
    /// </summary>
    private string term = "";

    public float Opacity { get => group.Alpha; set => group.Alpha = value; }

    public Vector2 Place { get => Node.Rect.Anchored; set => Node.Rect.Anchored = value; }

    public static IndicatorController Build(Node under, float scale)
    {
        var badge = under.Child("Target Badge");
        badge.Rect.Pin(0.5f, 0.5f, Size, Size);
        badge.LocalScale = new(scale, scale, 1);
        badge.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(Size / 2), TakesTouches = false });
        badge.Add(new Shadow { Softness = 42, Offset = new(0, -12), Colour = Colour.Black.WithAlpha(0.2f) });
        var distance = badge.Say("Label", "");
        (distance.Align, distance.Wraps) = (TextAlign.Centre, false);
        distance.Node.Rect.Fill();
        var picture = badge.Child("Thumbnail");
        picture.Rect.Fill(Rim);
        // Its radius is the badge's less the rim, 108 - 12 = 96, which keeps the rim equally wide
        // all round.
        var thumbnail = picture.Add(new RawImage { Radii = new(Size / 2 - Rim), TakesTouches = false });
        return badge.Add(new IndicatorController(badge.Add(new CanvasGroup { Alpha = 0, BlocksInput = false }), thumbnail, distance, Hint.Build(badge, lookLeftTerm)));
    }

    /// <summary>Without a picture, the distance says enough.</summary>
    public void SetThumbnail(Texture? texture)
    {
        // A missing or destroyed texture hides the picture, and the distance takes the opposite
        // state, so one of the two is shown at a time.
        thumbnail.Node.Active = texture.Exists();
        distance.Node.Active = !thumbnail.Node.Active;
        thumbnail.Texture = texture;
    }

    public void SetDistanceText(string text) => distance.Text = text;

    /// <summary>The word stands towards the screen's middle.</summary>
    public void LookTowards(Vector2 turn, bool isBeside)
    {
        string now = isBeside ? turn.X > 0 ? lookRightTerm : lookLeftTerm : turn.Y > 0 ? lookUpTerm : lookDownTerm;
        // Inactive ones are searched too, since ShowWords may have switched the box off.
        if (now != term) textBox.Find<TextGraphic>(includeInactive: true)!.SetTerm(term = now);
        // From the badge's centre to the box's: 108 + 36 = 144, plus half the box. For a box 200
        // wide and a turn to the right, the word lies at x = -244.
        var away = new Vector2(Size / 2 + textMargin) + textBox.Rect.Size / 2;
        textBox.Rect.Anchored = isBeside ? new(-MathF.CopySign(away.X, turn.X), 0) : new(0, -MathF.CopySign(away.Y, turn.Y));
    }

    /// <summary>On its target it needs no words.</summary>
    public void ShowWords(bool show) => textBox.Active = show;
}
