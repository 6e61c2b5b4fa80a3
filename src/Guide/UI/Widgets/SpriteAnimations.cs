/*
 * Plays lists of sprites on an image by adding up frame time and changing the picture once a step
 * is full. ImageAnimation starts afresh whenever it is enabled, may hold still until its fade-in
 * is done, and hands over to End after the last picture. UISpritesAnimation has no end and divides
 * one fixed duration among its pictures.
 */
using System.Collections;

namespace Lumavo.UI;

/// <summary>Shows pictures one after another, once or again and again, and may fade in before and out after.</summary>
public sealed class ImageAnimation(Image image) : Component, IUiComponent
{
    private const float PauseBeforeFadeOut = 0.5f;

    private int index;
    private float elapsedTime;
    private bool isFadedIn;

    public IReadOnlyList<Sprite> sprites = [];
    public int spritePerFrame = 6;
    public bool loop = true;
    public bool destroyOnEnd, fadeIn, fadeOut, randomStartIndex;
    public float fadeDuration = 1;

    public event Action? OnAnimationEnd;

    protected override void OnEnabled()
    {
        // Next(0) gives 0, so an empty list gets through here and returns two lines on.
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
        // Without a loop, index stays at the count after the last picture, and this check keeps
        // the animation still from then on.
        if (!isFadedIn || index >= sprites.Count) return;
        elapsedTime += Clock.Delta;
        // Despite its name, spritePerFrame counts pictures per second: 6 shows each for about 0.17
        // s.
        if (elapsedTime < 1f / spritePerFrame) return;
        image.Sprite = sprites[index++];
        elapsedTime = 0;
        if (index >= sprites.Count) End();
    }

    private void End()
    {
        if (loop) index = 0;
        if (destroyOnEnd) Node.Destroy();
        else if (fadeOut) StartRoutine(FadeAway());
    }

    private IEnumerator FadeAway()
    {
        yield return Wait.Seconds(PauseBeforeFadeOut);
        // Raised after the pause and before the fade-out begins, so listeners run ahead of the
        // node being switched off.
        OnAnimationEnd.Raise();
        image.FadeTo(0, fadeDuration).Eased(Ease.Linear).WhenDone(() => Node.Active = false);
    }
}

/// <summary>Goes round all pictures in a fixed time.</summary>
public sealed class UISpritesAnimation(Image image, IReadOnlyList<Sprite> sprites, float duration) : Component, IUiComponent
{
    private int index;
    private float timer;

    protected override void OnUpdate()
    {
        timer += Clock.Delta;
        // A duration of 2 with 8 pictures gives 0.25 s each. With no pictures, a positive duration
        // divides to infinity, so the code below isn't reached.
        if (timer < duration / sprites.Count) return;
        image.Sprite = sprites[index];
        timer = 0;
        index = (index + 1) % sprites.Count;
    }
}
