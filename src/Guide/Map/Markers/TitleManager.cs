using System.Numerics;

namespace Lumavo.Map;

/// <summary>A title that lies over its place, such as a town's name; it fades as the map comes closer.</summary>
public sealed class TitleManager(MapRenderer _map) : Component
{
    private const float FadeTime = 0.3f, Height = 0.2f;

    private readonly float _spawnScale = 1.5f;

    public float scaleMultiplier = 1;
    public GeoLocation titleGeoLocation = new(0, 0);
    public required WorldText title;
    public WorldText? subTitle;

    /// <summary>The zoom from which on the title is gone.</summary>
    public float zoomToFadeThreshold = 16;

    private Tween? fadeOutTween;
    private bool isShown = true;

    protected override void OnLateUpdate()
    {
        Node.LocalPosition = _map.ToWorld(titleGeoLocation) with { Y = Height };
        Node.LocalScale = new Vector3(_spawnScale * scaleMultiplier);
        bool show = _map.Zoom < zoomToFadeThreshold;
        if (show == isShown) return;
        isShown = show;
        fadeOutTween?.Kill();
        fadeOutTween = Tweens.Between(title.Colour.A, show ? 1 : 0, FadeTime, Fade, this);
    }

    private void Fade(float alpha)
    {
        title.Colour = title.Colour.WithAlpha(alpha);
        if (subTitle is not null) subTitle.Colour = subTitle.Colour.WithAlpha(alpha);
    }
}
