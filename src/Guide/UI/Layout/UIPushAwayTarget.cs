using System.Numerics;

namespace Lumavo.UI;

/// <summary>Floats above whatever stands at the foot of the screen in its way, and rises and sinks with that.</summary>
public sealed class UIPushAwayTarget : Component, IUiComponent
{
    private float _originalPadding, _originalYPosition;
    private Canvas _canvas = null!;

    /// <summary>Where it stands when nothing is in its way, in pixels of the screen, in place of where it was laid out.</summary>
    public bool overrideOriginalYPosition;
    public float overrideYPosition;

    /// <summary>What has pushed it up once doesn't let it sink again.</summary>
    public bool dontForceToOriginalYPosition;

    /// <summary>Between the two: given in units, and in pixels of the screen from then on.</summary>
    public float padding { get; set; } = 50;

    protected override void OnCreated()
    {
        _originalPadding = padding;
        _originalYPosition = Node.Rect.Anchored.Y;
        _canvas = Node.Above<Canvas>()!;
    }

    protected override void OnLateUpdate()
    {
        padding = _originalPadding * _canvas.ScaleFactor;
        float now = Node.Position.Y, rest = RestFrom(now);
        var area = UIPushAway.AreaOf(Node.Rect);
        float top = UIPushAway.TopWithin(area with { Y = area.Y + rest - now });
        float wanted = top > 0 ? top + padding : rest;
        if (wanted != now) Node.Rect.Anchored += new Vector2(0, (wanted - now) / _canvas.ScaleFactor);
    }

    private float RestFrom(float now)
    {
        if (dontForceToOriginalYPosition) return now;
        return overrideOriginalYPosition ? overrideYPosition : now + (_originalYPosition - Node.Rect.Anchored.Y) * _canvas.ScaleFactor;
    }
}
