using System.Numerics;

namespace Lumavo.General;

/// <summary>Keeps the card clear of what else lies at the foot of the screen: the story's sheet, or what a visitor who looks for a board has to read.</summary>
internal sealed class RoomCardDock(bool isPhone) : Component, IUiComponent
{
    private const float Margin = 48, AboveHints = 480, BesideSheet = 400, GlideSeconds = 0.12f;

    protected override void OnLateUpdate()
    {
        var wanted = Wanted();
        var way = wanted - Node.Rect.Anchored;
        if (way == Vector2.Zero) return;
        Node.Rect.Anchored = way.LengthSquared() < 1 ? wanted : Node.Rect.Anchored + way * (1 - MathF.Exp(-Clock.Delta / GlideSeconds));
    }

    private Vector2 Wanted()
    {
        var global = Global.Instance;
        if (!global.arCalibrationManager.IsCalibrated()) return new(0, AboveHints);
        if (!global.poiPanel.IsVisible()) return new(0, Margin);
        return isPhone ? new(0, global.poiPanel.PanelLayoutController.Position + Margin / 2) : new(BesideSheet, Margin);
    }
}
