namespace Lumavo.Engine;

/// <summary>Something to press. While not interactable it changes nothing by itself, yet its node gets all pointer events.</summary>
public abstract class Control : Component, IUiComponent, IPointerDown, IPointerUp
{
    private const float FadeIn = 0.06f, FadeOut = 0.18f;

    private Tween? fade;

    public bool Interactable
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
    public Graphic? Face { get; set; }

    /// <summary>Multiplied with the face's colour.</summary>
    public Colour PressedTint { get; set; } = new(0.88f, 0.88f, 0.88f);

    public Colour DisabledTint { get; set; } = new(1, 1, 1, 0.45f);

    public virtual void OnPointerDown(PointerEvent press) => IsPressed = IsInteractable;

    public virtual void OnPointerUp(PointerEvent release) => IsPressed = false;

    protected override void OnEnabled() => ShowState(atOnce: true);

    protected override void OnDisabled() => IsPressed = false;

    /// <summary>Brings the face's colour in line with the flags, softly unless told otherwise.</summary>
    internal void ShowState(bool atOnce = false)
    {
        if (!IsAttached || (Face ?? Node.Get<Graphic>()).OrNull() is not { } face) return;
        var tint = !IsInteractable ? DisabledTint : IsPressed ? PressedTint : Colour.White;
        if (fade is { IsPlaying: true }) Tweens.Kill(fade);
        if (face.Tint == tint) return;
        if (atOnce || !Node.ActiveInTree) face.Tint = tint;
        else fade = Tweens.To(face, () => face.Tint, value => face.Tint = value, tint, IsPressed ? FadeIn : FadeOut);
    }
}
