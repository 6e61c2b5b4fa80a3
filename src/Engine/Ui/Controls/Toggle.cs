using System.Numerics;

namespace Lumavo.Engine;

/// <summary>On or off: a switch, a check box or one of several choices.</summary>
[Content("Toggle")]
public sealed class Toggle : Control, IPointerClick
{
    private const float Seconds = 0.18f;

    private bool isOn;
    private Tween? motion;

    /// <summary>How far the look has followed: 0 off, 1 on.</summary>
    private float shown;

    [Setting] public bool IsOn { get => isOn; set => Set(value, quietly: false); }

    [Setting] public ToggleGroup? Group
    {
        get;
        set
        {
            if (field == value) return;
            field?.Members.Remove(this);
            field = value;
            field?.Members.Add(this);
            if (isOn) field?.TurnOffOthers(this, quietly: true);
        }
    }

    /// <summary>Its node, which lies below this one, is shown only while on.</summary>
    [Setting] public Graphic? Mark { get; set { field = value; Show(shown); } }

    /// <summary>Slides from the start to the end of its parent: to the right, in right-to-left languages to the left.</summary>
    [Setting] public UiRect? Knob { get; set { field = value; Show(shown); } }

    [Setting] public Wired<bool> Changed { get; set; } = new();

    public void SetQuietly(bool on) => Set(on, quietly: true);

    public void OnPointerClick(PointerEvent pointer)
    {
        if (IsInteractable) IsOn = !IsOn;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Localisation.Localised += ShowAgain;
        ShowAgain();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        Localisation.Localised -= ShowAgain;
    }

    protected override void OnDestroyed() => Group = null;

    internal void Set(bool on, bool quietly)
    {
        if (isOn == on || IsDestroyed) return;
        if (!on && Group is { AllowsNone: false, IsSwitching: false }) return;
        isOn = on;
        if (on) Group?.TurnOffOthers(this, quietly);
        Move(on ? 1 : 0);
        if (!quietly) Changed.Raise(on);
    }

    private void Move(float to)
    {
        motion?.Kill();
        if (IsAttached && Node.ActiveInTree) motion = Tweens.To(this, () => shown, Show, to, Seconds);
        else Show(to);
    }

    private void ShowAgain() => Show(isOn ? 1 : 0);

    private void Show(float share)
    {
        shown = share;
        if (Mark.OrNull() is { } mark)
        {
            mark.Node.Rect.Dimming = share;
            mark.Node.Active = share > 0;
        }
        if (Knob is not { } knob) return;
        float place = Ui.IsRightToLeft ? 1 - share : share;
        knob.Anchor(knob.AnchorMin with { X = place }, knob.AnchorMax with { X = place });
        knob.Pivot = new(place, knob.Pivot.Y);
    }
}

/// <summary>At most one of its toggles is on.</summary>
[Content("ToggleGroup")]
public sealed class ToggleGroup : Component
{
    internal readonly List<Toggle> Members = [];

    /// <summary>Whether the one that is on can be switched off by itself.</summary>
    [Setting] public bool AllowsNone { get; set; }

    public Toggle? Current => Members.Find(toggle => toggle.IsOn);

    internal bool IsSwitching { get; private set; }

    internal void TurnOffOthers(Toggle chosen, bool quietly)
    {
        if (IsSwitching) return;
        IsSwitching = true;
        foreach (var toggle in Members.ToArray())
            if (toggle != chosen) toggle.Set(false, quietly);
        IsSwitching = false;
    }
}
