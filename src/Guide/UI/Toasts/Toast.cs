using Lumavo.UI.IconRepository;

namespace Lumavo.UI;

/// <summary>One short message at the foot of the screen.</summary>
public sealed class Toast(RoundedImage background, TextGraphic text, IconImage picture, CanvasGroup group) : Component, IUiComponent
{
    /// <summary>Its name while it is on screen.</summary>
    public string? id;

    public string? currentTerm;
    public Timer? fadeTimeout;

    public void SetTerm(string? term)
    {
        currentTerm = term;
        text.SetTerm(term);
    }

    public void SetIcon(Icon icon)
    {
        picture.Name = Global.Instance!.iconRepository.GetIcon(icon) ?? "";
        picture.Node.Active = icon != Icon.None;
    }

    public void SetColours(Colour back, Colour content)
    {
        background.Colour = back;
        text.Colour = picture.Colour = content;
    }

    /// <summary>Grows a little into its place.</summary>
    public void Arrive()
    {
        Node.LocalScale = new(0.94f);
        Node.ScaleTo(1, 0.25f).Eased(Ease.OutCubic);
    }

    public void SetAlpha(float alpha, float time, Action? onComplete = null) => group.FadeTo(alpha, time).WhenDone(() => onComplete?.Invoke());
}
