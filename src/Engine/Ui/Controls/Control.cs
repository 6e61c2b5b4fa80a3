namespace Lumavo.Engine;

/// <summary>Something to press. While not interactable it changes nothing by itself, yet its node gets all pointer events.</summary>
public abstract class Control : Component, IUiComponent, IPointerDown, IPointerUp
{
    private const float FadeIn = 0.06f, FadeOut = 0.18f;

    private Tween? fade, dimming;

    [Setting] public bool Interactable
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            ShowState();
        }
    } = true;

    /// <summary>Own flag and those of all groups above.</summary>
    public bool IsInteractable
    {
        get
        {
            if (!Interactable || IsDestroyed) return false;
            for (var node = Node; node is not null; node = node.Parent)
                foreach (var component in node.Components)
                    if (component is CanvasGroup { Interactable: false, Enabled: true }) return false;
            return true;
        }
    }

    public bool IsPressed
    {
        get;
        protected set
        {
            if (field == value) return;
            field = value;
            ShowState();
        }
    }

    /// <summary>The graphic that shows the state by its colour; none takes that of the own node.</summary>
    [Setting] public Graphic? Face { get; set; }

    /// <summary>Multiplied with the face's colour.</summary>
    [Setting] public Colour PressedTint { get; set; } = new(0.88f, 0.88f, 0.88f);

    /// <summary>Its alpha fades the whole control, with all that stands on it.</summary>
    [Setting] public Colour DisabledTint { get; set; } = new(1, 1, 1, 0.45f);

    public virtual void OnPointerDown(PointerEvent press) => IsPressed = IsInteractable;

    public virtual void OnPointerUp(PointerEvent release) => IsPressed = false;

    protected override void OnEnabled() => ShowState(atOnce: true);

    protected override void OnDisabled() => IsPressed = false;

    /// <summary>Brings the look in line with the flags, softly unless told otherwise.</summary>
    internal void ShowState(bool atOnce = false)
    {
        if (!IsAttached) return;
        bool isOff = !IsInteractable;
        atOnce |= !Node.ActiveInTree;
        var rect = Node.Rect;
        Turn(ref dimming, () => rect.Dimming, value => rect.Dimming = value, isOff ? DisabledTint.A : 1, atOnce);
        if ((Face ?? Node.Get<Graphic>()).OrNull() is not { } face) return;
        var tint = isOff ? DisabledTint.WithAlpha(1) : IsPressed ? PressedTint : Colour.White;
        if (face.Tint == tint && fade is not { IsPlaying: true }) return;
        fade?.Kill();
        if (atOnce) face.Tint = tint;
        else fade = Tweens.To(this, () => face.Tint, value => face.Tint = value, tint, IsPressed ? FadeIn : FadeOut);
    }

    private void Turn(ref Tween? running, Func<float> read, Action<float> write, float to, bool atOnce)
    {
        if (read() == to && running is not { IsPlaying: true }) return;
        running?.Kill();
        if (atOnce) write(to);
        else running = Tweens.To(this, read, write, to, FadeOut);
    }
}
