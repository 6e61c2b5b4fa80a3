namespace Lumavo.Engine;

/// <summary>Keeps the label of its node in the current language; without a translation the label keeps its text.</summary>
[Content("Localise")]
public sealed class Localise : Component
{
    [Setting] public string Term
    {
        get;
        set
        {
            field = value;
            if (IsAttached && IsActiveAndEnabled) Show();
        }
    } = "";

    protected override void OnEnabled()
    {
        Localisation.Localised += Show;
        Show();
    }

    protected override void OnDisabled() => Localisation.Localised -= Show;

    private void Show()
    {
        if (Localisation.Translate(Term) is not { Length: > 0 } text) return;
        if (Node.Get<TextGraphic>() is { } label) label.Text = text;
        else if (Node.Get<WorldText>() is { } sign) sign.Text = text;
    }
}
