namespace Lumavo.UI;

/// <summary>Keeps the text to a picture that fills the screen directly below it and as wide as it is. Nothing here creates it.</summary>
public sealed class AdditionalMediaFulltitleSubtitleUiBehaviour : Component, IUiComponent
{
    private UiRect canvasRect = null!;

    /// <summary>The sizes that all was placed for.</summary>
    private (System.Numerics.Vector2 Screen, System.Numerics.Vector2 Picture) placedFor;

    public required UiRect additionalMediaFullscreeneRawImageParent { get; init; }

    /// <summary>Stands in the middle of its parent.</summary>
    public required UiRect additionalMediaFullscreeneRawImage { get; init; }

    /// <summary>Both hang at the foot and at the head of the screen.</summary>
    public required UiRect additionalMediaFullscreeneSubtitleParent { get; init; }
    public required UiRect additionalMediaFullscreeneCloseButtonParent { get; init; }

    public float addtnlMdaFllscrnCloseButtonParetHeight { get; init; }
    public float addtnlMdaFllscrnSubtitleParentHeight { get; init; }

    protected override void OnStarted() => canvasRect = Node.Rect;

    protected override void OnUpdate()
    {
        var sizes = (canvasRect.Size, additionalMediaFullscreeneRawImage.Size);
        if (placedFor == sizes) return;
        placedFor = sizes;
        Place();
    }

    private void Place()
    {
        var (frame, picture, subtitle) = (additionalMediaFullscreeneRawImageParent, additionalMediaFullscreeneRawImage.Local, additionalMediaFullscreeneSubtitleParent);
        additionalMediaFullscreeneCloseButtonParent.Bottom = -addtnlMdaFllscrnCloseButtonParetHeight;
        frame.Top = addtnlMdaFllscrnCloseButtonParetHeight;
        frame.Bottom = addtnlMdaFllscrnSubtitleParentHeight;
        subtitle.Top = -(canvasRect.Height / 2 - picture.Top) - (frame.OffsetMin.Y - MathF.Abs(frame.OffsetMax.Y)) / 2;
        subtitle.Left = subtitle.Right = canvasRect.Width / 2 - MathF.Abs(picture.Right);
    }
}
