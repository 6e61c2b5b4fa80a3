using System.Numerics;

namespace Lumavo.General;

/// <summary>The panels in an arc behind a stone: one looks at them, opens one with a tap, and the others make room for it.</summary>
public sealed partial class StonePanels : Component
{
    private const float Radius = 2.45f, VisitorBefore = 2.2f, Height = 1.36f;
    private const float Step = 16, RoomForOpened = 8, Share = 0.1f;

    private readonly List<StonePanel> panels = [];
    private StonePanel? lookedAt, open;
    private bool hasStone;

    /// <summary>Takes over what is known of the stone once all of it has been read.</summary>
    public async Task Fill()
    {
        if (hasStone || DataConfig.main.OrNull() is not { } stone) return;
        hasStone = true;
        facade.Fill(stone);
        foreach (var panel in panels) await panel.Fill(stone);
        if (!this.Exists()) return;
        Place(1);
    }

    public void Choose(StonePanel panel)
    {
        if (open == panel || !panel.Opens) return;
        Close();
        open = panel;
        panel.Open();
    }

    public void Close()
    {
        open?.Close(isLookedAt: open == lookedAt);
        open = null;
    }

    protected override void OnUpdate()
    {
        Place(Sixtieths.Share(Share));
        if (Camera.Main is not { } camera) return;
        var (eye, direction) = (camera.Node.Position, camera.Node.Forward);
        var seen = open is { } opened && opened.IsSeenFrom(eye, direction) ? opened : Find(eye, direction);
        if (seen == lookedAt) return;
        lookedAt?.LookAway();
        lookedAt = seen;
        seen?.LookAt();
    }

    protected override void OnDisabled()
    {
        Close();
        lookedAt?.LookAway();
        lookedAt = null;
    }

    private StonePanel? Find(Vector3 eye, Vector3 direction)
    {
        foreach (var panel in panels)
            if (panel.IsFilled && panel.IsSeenFrom(eye, direction)) return panel;
        return null;
    }

    /// <summary>Those that have something to tell share the arc; each goes this much of its way.</summary>
    private void Place(float share)
    {
        int count = 0, opened = -1;
        foreach (var panel in panels)
        {
            if (!panel.IsFilled) continue;
            if (panel.IsOpen) opened = count;
            count++;
        }
        int index = 0;
        foreach (var panel in panels)
        {
            if (!panel.IsFilled) continue;
            float angle = (index - (count - 1) / 2f) * Step + (opened < 0 ? 0 : Math.Sign(index - opened) * RoomForOpened);
            float now = panel.Angle + (angle - panel.Angle) * share;
            if (MathF.Abs(angle - now) < 0.01f) now = angle;
            index++;
            if (now == panel.Angle && share < 1) continue;
            panel.Angle = now;
            var turn = Angles.ToRotation(0, now, 0);
            panel.Node.LocalPosition = new Vector3(0, Height, -VisitorBefore) + Vector3.Transform(Vector3.UnitZ * Radius, turn);
            panel.Node.LocalRotation = turn;
        }
    }
}
