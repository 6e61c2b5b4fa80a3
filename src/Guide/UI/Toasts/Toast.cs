namespace Lumavo.UI;

/// <summary>One short message at the foot of the screen.</summary>
public sealed class Toast(RoundedImage background, TextGraphic text, IconImage picture, IconImage arrow, CanvasGroup group) : Component, IUiComponent
{
    /// <summary>Its name while it is on screen.</summary>
    public string? id;

    public string? currentTerm;

    /// <summary>The canvas order of the view that it belongs to.</summary>
    public int home;

    public Timer? fadeTimeout;

    private const float GivingWay = 0.2f;

    private Action? tapped;
    private Func<Rectangle?>? place;
    private float alpha = 1;

    /// <summary>What it speaks of, as far as that is on the screen.</summary>
    public Rectangle? Subject => place?.Invoke();

    /// <summary>Fades away where it would hide its own subject, and comes back when there is room.</summary>
    public bool GivesWay
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            group.FadeTo(value ? 0 : alpha, GivingWay);
        }
    }

    protected override void OnCreated()
    {
        Node.Add(new Button { Face = background }).Click += () => tapped?.Invoke();
        LeadTo(null);
    }

    protected override void OnDestroyed() => Tweens.Kill(group.Node);

    /// <summary>A tap leads there, and an arrow says so; none lets touches through.</summary>
    public void LeadTo(Action? tapped)
    {
        this.tapped = tapped;
        arrow.Node.Active = background.TakesTouches = group.BlocksInput = tapped is not null;
    }

    public void PointTo(Func<Rectangle?>? place)
    {
        this.place = place;
        GivesWay = false;
    }

    public bool Hides(Rectangle area) => Subject?.Overlaps(area) ?? false;

    public void SetTerm(string? term)
    {
        currentTerm = term;
        text.SetTerm(term);
    }

    public void SetIcon(Icon icon)
    {
        picture.Name = Global.Instance.iconRepository.GetIcon(icon) ?? "";
        picture.Node.Active = icon != Icon.None;
    }

    public void SetColours(Colour back, Colour content)
    {
        SetBackgroundColor(back);
        SetFontColor(content);
        SetIconColor(content);
    }

    public void SetBackgroundColor(Colour colour) => background.Colour = colour;

    public void SetFontColor(Colour colour) => text.Colour = colour;

    public void SetIconColor(Colour colour) => picture.Colour = arrow.Colour = colour;

    public void SetFont(string font) => text.Font = font;

    /// <summary>Grows a little into its place.</summary>
    public void Arrive()
    {
        Node.LocalScale = new(0.94f);
        Node.ScaleTo(1, 0.25f).Eased(Ease.OutCubic);
    }

    public void SetAlpha(float alpha, float time, Action? onComplete = null)
    {
        this.alpha = alpha;
        group.FadeTo(GivesWay ? 0 : alpha, time).WhenDone(() => onComplete?.Invoke());
    }
}
