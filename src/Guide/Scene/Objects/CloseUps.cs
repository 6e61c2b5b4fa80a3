namespace Lumavo.AR;

/// <summary>A tap on a picture or model shows it on the whole screen, unless something there has a use of its own for taps.</summary>
public sealed class CloseUps : Component
{
    /// <summary>Boxes around models lie here, where nothing but this asks: they must not stand between a visitor and what is behind.</summary>
    public const string LayerName = "CloseUps";

    protected override void OnEnabled() => Fingers.Tapped += OnTapped;

    protected override void OnDisabled() => Fingers.Tapped -= OnTapped;

    public static void Offer(MeshRenderer shape)
    {
        var box = shape.Node.Child(shape.Node.Name);
        box.Layer = Layers.ByName(LayerName);
        box.Add(new BoxCollider { Centre = shape.LocalBounds.Centre, Size = shape.LocalBounds.Size });
    }

    private static void OnTapped(Tap tap)
    {
        if (tap.OverUi || Global.Instance.vedirViewController.IsOpen || Camera.Main is not { } camera) return;
        var ray = camera.RayAt(tap.Position);
        var content = Collisions.Nearest(ray, layerMask: camera.LayerMask);
        var picture = content?.Node.Above<VistaPrefabBehaviour>();
        if (content is not null && picture is null) return;
        if (Collisions.Nearest(ray, content?.Distance ?? float.PositiveInfinity, Layers.Mask(LayerName)) is { } model)
            model.Node.Above<ObjectPrefabBehaviour>()?.ShowFullscreen();
        else picture?.ShowFullscreen();
    }
}
