using System.Numerics;

namespace Lumavo.General;

/// <summary>
/// Keeps the card clear of all else: above what a visitor who looks for a board has to read, and beside the story's sheet or on top of
/// it. Where that would take it to the buttons at the upper edge, it fades away until there is room again.
/// </summary>
/// <param name="plan">Lies below those buttons, and stays free as they do.</param>
internal sealed class RoomCardDock(bool isPhone, CanvasGroup group, UIPushAway pushAway, Node[] plan) : Component, IUiComponent
{
    private const float Margin = 48, Gap = 24, Widest = 984, Aim = 648, GlideSeconds = 0.12f, ComingSeconds = 0.25f, LeavingSeconds = 0.15f;

    /// <summary>Where it would stand if no sheet pushed it up.</summary>
    private Vector2 rest = new(0, Margin);

    /// <summary>Comes back only with a little more room than it has left with, or a resting finger would make it flicker.</summary>
    private bool isAway;

    protected override void OnLateUpdate()
    {
        // Rectangles are in pixels of the screen, places and sizes in units.
        float unit = Node.Above<Canvas>()!.ScaleFactor;
        var (card, safe) = (Node.Rect, UIPushAway.AreaOf(Node.Parent!.Rect));
        var sheet = UIPushAway.AreaOf(Global.Instance.poiPanel.PanelLayoutController.panel);
        var column = Column(safe, sheet, unit);
        if (isPhone) card.SetSize(Axis.Horizontal, MathF.Min(Widest, column.Width / unit - 2 * Margin));

        float highest = (TopOf(column, safe, unit) - safe.Y) / unit - card.Height;
        float onSheet = column == safe ? (sheet.Top - safe.Y) / unit + Gap : 0;
        float onWords = (pushAway.TopOfOthers(column) - safe.Y) / unit + Gap;
        Glide(new((column.Centre.X - safe.Centre.X) / unit, MathF.Max(Margin, onWords)));
        card.Anchored = rest with { Y = MathF.Max(rest.Y, MathF.Min(onSheet, highest)) };
        Fade(MathF.Max(onSheet, onWords) + (isAway ? Gap : 0) > highest);
    }

    private void Glide(Vector2 wanted)
    {
        var way = wanted - rest;
        rest = way.LengthSquared() < 1 ? wanted : rest + way * (1 - MathF.Exp(-Clock.Delta / GlideSeconds));
    }

    private void Fade(bool isLeaving)
    {
        isAway = isLeaving;
        group.Alpha = Math.Clamp(group.Alpha + Clock.Delta / (isAway ? -LeavingSeconds : ComingSeconds), 0, 1);
        group.BlocksInput = !isAway;
    }

    /// <summary>What it must not reach.</summary>
    private float TopOf(Rectangle column, Rectangle safe, float unit)
    {
        float top = safe.Top - (Margin + Pieces.RoundButtonSize) * unit;
        foreach (var part in plan)
            if (part.ActiveInTree && UIPushAway.AreaOf(part.Rect) is var area && area.Overlaps(column)) top = MathF.Min(top, area.Y);
        return top - Gap * unit;
    }

    /// <summary>
    /// The part of the screen's width in which it stands. Held across, a device has room beside the sheet. If it is also low, the card
    /// keeps to that side without the sheet, too, and out of the middle, where the visitor aims at a board.
    /// </summary>
    private static Rectangle Column(Rectangle safe, Rectangle sheet, float unit)
    {
        bool isLow = LowScreen.IsLow(safe.Height / unit);
        if (safe.Width < safe.Height || sheet.Top <= 0 && !isLow) return safe;
        bool isAiming = isLow && !Global.Instance.arCalibrationManager.IsCalibrated();
        var taken = isAiming ? sheet.Union(new((Screen.Width - Aim * unit) / 2, 0, Aim * unit, 0)) : sheet;
        float before = taken.X - safe.X, after = safe.Right - taken.Right;
        return before > after ? safe with { Width = before } : safe with { X = taken.Right, Width = after };
    }
}
