using System.Numerics;

namespace Lumavo.General;

/// <summary>One panel beside a stone: a small card that answers to a look, and the large one that it opens.</summary>
public sealed partial class StonePanel(StonePanels ring, GazeBehaviour gaze, Node words, MeshRenderer plate, Label title, Label line) : Component
{
    private const float WordsFade = 0.2f;

    /// <summary>The card stays lit while the look rests this much beside it.</summary>
    private const float Beside = 0.03f;

    private Sprite? glimpse, first;
    private Node? content;

    /// <summary>Whether it has anything to tell.</summary>
    public bool IsFilled { get; private set; }

    /// <summary>Whether there is more behind it than its own words.</summary>
    public bool Opens => content is not null;

    public bool IsOpen { get; private set; }

    /// <summary>Whether somebody at this place who looks there looks at the panel.</summary>
    public bool IsSeenFrom(Vector3 eye, Vector3 direction) =>
        IsOpen ? Meets(content!, content!.Rect.Size, eye, direction) : Meets(gaze.Node, CardSize + new Vector2(gaze.Gazing ? Beside * 2 : 0), eye, direction);

    public void LookAt() => gaze.OnGaze(glimpse);

    public void LookAway() => gaze.OffGaze();

    public void Open()
    {
        if (IsOpen || content is null) return;
        IsOpen = true;
        gaze.OnGaze(glimpse);
        GrowIntoContent();
        gaze.OnSelect();
        content.Active = true;
        content.Get<CanvasAppear>()!.MakeAppear();
        FadeWords(0);
    }

    public void Close(bool isLookedAt)
    {
        if (!IsOpen) return;
        IsOpen = false;
        foreach (var source in content!.FindAll<AudioSource>()) source.Stop();
        content.Get<CanvasAppear>()!.Disappear();
        FadeWords(1);
        gaze.DeSelect();
        gaze.OffGaze();
        if (isLookedAt) gaze.OnGaze(glimpse);
    }

    /// <summary>What is hidden with the whole ring is not there any more when the ring comes back.</summary>
    protected override void OnDisabled()
    {
        content?.SetActiveSafe(false);
        gaze.GazeImage?.SetActiveSafe(false);
    }

    /// <summary>The picture that was looked at becomes the first one of what opens, in its very place.</summary>
    private void GrowIntoContent()
    {
        if (first is null || gaze.GazeImage is not { } picture || picture.Get<GazeMove>() is not { } way) return;
        Show(picture, first);
        var place = content!.LocalPosition + new Vector3(MediaCarouselPanel.CentredPicture, 0) * ContentScale - Vector3.UnitZ * 0.002f;
        way.ToPos = (place - ChosenDepth) / ChosenScale - words.LocalPosition;
        way.ToSize = MediaCarouselPanel.CentredSize(first.Texture) * ContentScale / ChosenScale;
    }

    private void FadeWords(float alpha)
    {
        foreach (var part in words.Children)
            if (part != gaze.GazeImage) part.GetOrAdd<CanvasGroup>().FadeTo(alpha, WordsFade);
    }

    private static void Show(Node picture, Sprite sprite)
    {
        picture.Children[0].Get<Image>()!.Sprite = sprite;
        picture.Children[0].Get<AspectFitter>()!.Ratio = (float)sprite.Texture.Width / sprite.Texture.Height;
    }

    private static bool Meets(Node card, Vector2 size, Vector3 eye, Vector3 direction)
    {
        var from = card.ToLocal(eye);
        var way = card.ToLocal(eye + direction) - from;
        if (way.Z <= 0 || from.Z >= 0) return false;
        var place = from - way * (from.Z / way.Z);
        return MathF.Abs(place.X) <= size.X / 2 && MathF.Abs(place.Y) <= size.Y / 2;
    }
}
