namespace Lumavo.UI;

/// <summary>Mirrors an arrow in right-to-left languages.</summary>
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
