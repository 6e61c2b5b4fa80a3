/*
 * Two components step an Image through a list of sprites, adding up Clock.Delta in OnUpdate until
 * the next picture is due. ImageAnimation starts over in OnEnabled, holds still until isFadedIn is
 * true and calls End after the last picture, which loops, destroys the node or fades it out.
 * UISpritesAnimation shares a fixed duration among its pictures and goes round without end.
 */
using System.Collections;

namespace Lumavo.UI;

/// <summary>Shows pictures one after another, once or again and again, and may fade in before and out after.</summary>
[Content("ImageAnimation")]
public sealed class ImageAnimation : Component, IUiComponent
{
    private const float PauseBeforeFadeOut = 0.5f;

    private int index;
    private float elapsedTime;
    private bool isFadedIn;

    [Setting] public Image image = null!;
    [Setting] public IReadOnlyList<Sprite> sprites = [];
    /// <summary>
    /// Works as pictures per second: 6 leaves each for 1/6 of a second.
    /// </summary>
    [Setting] public int spritePerFrame = 6;
    [Setting] public bool loop = true;
    [Setting] public bool destroyOnEnd, fadeIn, fadeOut, randomStartIndex;
    [Setting] public float fadeDuration = 1;

    [Setting] public Wired OnAnimationEnd = new();

    protected override void OnEnabled()
    {
        // Next(0) gives 0, so an empty list does no harm before the check below.
        index = randomStartIndex ? Random.Shared.Next(sprites.Count) : 0;
        elapsedTime = 0;
        if (sprites.Count == 0) return;
        image.Sprite = sprites[index];
        isFadedIn = !fadeIn;
        if (!fadeIn) return;
        image.Colour = image.Colour.WithAlpha(0);
        image.FadeTo(1, fadeDuration).Eased(Ease.Linear).WhenDone(() => isFadedIn = true);
    }

    protected override void OnUpdate()
    {
        // Without loop the index stays at Count after the last picture, and this ends the
        // stepping.
        if (!isFadedIn || index >= sprites.Count) return;
        elapsedTime += Clock.Delta;
        if (elapsedTime < 1f / spritePerFrame) return;
        image.Sprite = sprites[index++];
        elapsedTime = 0;
        if (index >= sprites.Count) End();
    }

    private void End()
    {
        if (loop) index = 0;
        // Destroying wins over loop and over fadeOut.
        if (destroyOnEnd) Node.Destroy();
        else if (fadeOut) StartRoutine(FadeAway());
    }

    private IEnumerator FadeAway()
    {
        yield return Wait.Seconds(PauseBeforeFadeOut);
        OnAnimationEnd.Raise();
        image.FadeTo(0, fadeDuration).Eased(Ease.Linear).WhenDone(() => Node.Active = false);
    }
}

/// <summary>Goes round all pictures in a fixed time.</summary>
[Content("UISpritesAnimation")]
public sealed class UISpritesAnimation : Component, IUiComponent
{
    [Setting] public Image image = null!;
    [Setting] public IReadOnlyList<Sprite> sprites = [];
    [Setting] public float duration = 1;

    private int index;
    private float timer;

    protected override void OnUpdate()
    {
        if (sprites.Count == 0) return;
        timer += Clock.Delta;
        // Four pictures in a duration of 1 change every 0.25 seconds.
        if (timer < duration / sprites.Count) return;
        image.Sprite = sprites[index];
        timer = 0;
        index = (index + 1) % sprites.Count;
    }
}
