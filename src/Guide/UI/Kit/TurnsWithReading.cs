namespace Lumavo.UI;

/// <summary>Mirrors a line that fills, or along which something slides.</summary>
public sealed class TurnsWithReading : Component, IUiComponent
{
    protected override void OnEnabled()
    {
        Localisation.Localised += Turn;
        Turn();
    }

    protected override void OnDisabled() => Localisation.Localised -= Turn;

    private void Turn() => Node.LocalScale = Node.LocalScale with { X = Localisation.IsRightToLeft ? -1 : 1 };
}
