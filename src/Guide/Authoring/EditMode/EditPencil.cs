/*
 * Offers a round button that opens the toolbar while the persona may edit, AR is enabled and the
 * toolbar is hidden. Each event it listens to leads to Offer, which works out all three conditions
 * afresh, so the order of events doesn't matter.
 */
namespace Lumavo.UI.GuideMode;

/// <summary>Where authors begin to change what they see through the camera.</summary>
public sealed class EditPencil(EditToolbar toolbar, Node button) : Component, IUiComponent
{
    private const float Margin = 48, Gap = 36;

    private static Global Global => Global.Instance;

    /// <summary>Beside the button that takes pictures.</summary>
    public static void Build(Node safe, EditToolbar toolbar)
    {
        var button = safe.RoundButton("pencil", () => toolbar.Show(true)).Node;
        button.Name = "Button.EditScene";
        button.Rect.InReadingOrder().Pin(1, 1, Pieces.RoundButtonSize, Pieces.RoundButtonSize, -Margin - Pieces.RoundButtonSize - Gap, -Margin);
        // Stays hidden until one of the events calls Offer.
        button.Active = false;
        // Sits on the surrounding node, so hiding the button doesn't stop the listening.
        safe.Add(new EditPencil(toolbar, button));
    }

    protected override void OnStarted()
    {
        Global.arCalibrationManager.OnARChanged += Offer;
        Global.arCalibrationManager.OnCalibrationSuccess += Offer;
        EditToolbar.onShowToolbar += Offer;
        EditToolbar.onHideToolbar += Offer;
        UserManager.OnPersonaChanged += Follow;
    }

    protected override void OnDestroyed()
    {
        // These events are static and outlive this component, so it has to let go of them.
        EditToolbar.onShowToolbar -= Offer;
        EditToolbar.onHideToolbar -= Offer;
        UserManager.OnPersonaChanged -= Follow;
    }

    private void Follow(Persona persona) => Offer();

    private void Offer() => button.Active = UserManager.CurrentPersona.Can(Access.EditTools) && Global.arCalibrationManager.IsAREnabled && !toolbar.Node.Active;
}
