using System.Numerics;

namespace Lumavo.General;

// The visitor's own candle: into the hand, through the air, before the stone.
public sealed partial class PanelsManager
{
    private const string Kerze = "Kerze", CandleArea = "CandleArea";

    /// <summary>From the middle of the stone to the first candles.</summary>
    private const float Clearance = 0.34f;

    /// <summary>Before the view, a little below its middle.</summary>
    private static readonly Vector3 InHand = new(0, -0.06f, 0.65f), InHandScale = new(0.35f, 0.25f, 0.35f);

    private static readonly string[] CustomTags = ["Fassade", CandleArea, "SwipeAudio", "Prev", Kerze, "PlayPause", "MenuPanel", "AudioClose", "Next"];

    /// <summary>Set down since the last reset.</summary>
    private bool _isCandlePlaced;

    /// <summary>In the visitor's hand, or where it was set down.</summary>
    private Node? Candle;

    /// <summary>Takes a candle into the hand.</summary>
    public void PlaceCandle()
    {
        if (Candle.Exists() || Global.arSetupManager?.arCamera is not { } camera) return;
        hint.Active = true;
        greeting.Active = false;
        KerzeCanvas.Active = true;
        Candle = Instantiate(CandleTemplates.Own, Vector3.Zero, Quaternion.Identity);
        Candle.SetParent(camera.Node, keepWorldPose: false);
        (Candle.LocalPosition, Candle.LocalRotation, Candle.LocalScale) = (InHand, Quaternion.Identity, InHandScale);
        HideKerzeUI();
        ShowResetButton(false);
        UpdateMemorivaImage();
    }

    public static Node Instantiate(Template template, Vector3 position, Quaternion rotation)
    {
        var node = template.Create(setup: root => (root.LocalPosition, root.LocalRotation) = (position, rotation));
        SaveCustomTag(node);
        return node;
    }

    /// <summary>Lets everything below be found by its tag when it is tapped.</summary>
    public static void SaveCustomTag(Node parent)
    {
        if (CustomTags.Contains(parent.Tag))
        {
            Logger.LogToConsole(parent.Name);
            parent.GetOrAdd<GedenkTag>().text = parent.Tag;
        }
        foreach (var child in parent.Children) SaveCustomTag(child);
    }

    /// <summary>What hits a button of the screen is no tap on the scene; panels that stand in the scene shield nothing.</summary>
    private void OnFingerDown(Finger finger)
    {
        if (finger.Index != 0 || IsOverScreen(finger.Position) || Global.arSetupManager?.arCamera is not { } camera) return;
        if (Collisions.Nearest(finger.RayThrough(camera)) is not { } hit || hit.Node.Get<GedenkTag>() is not { } tag) return;
        Logger.LogToConsole(tag.text);
        if (tag.text == Kerze) PlaceCandle();
        else if (tag.text == CandleArea) SetDown(hit.Point);
    }

    private static bool IsOverScreen(Vector2 place) => Pointer.HitTestAll(place).Exists(static node => OutermostCanvas(node).Kind != CanvasKind.World);

    private static Canvas OutermostCanvas(Node node)
    {
        var canvas = node.Above<Canvas>()!;
        while (canvas.Node.Parent?.Above<Canvas>() is { } outer) canvas = outer;
        return canvas;
    }

    private void SetDown(Vector3 place)
    {
        if (!Candle.Exists() || _isCandlePlaced) return;
        hint.Active = false;
        greetingRun = StartRoutine(ActivateBackPanel());
        Candle.SetParent(CandlesContainer, keepWorldPose: true);
        float ground = _arGroundShadowsManager.OrNull()?.Node.Position.Y ?? place.Y;
        var glide = Candle.Get<MoveTowards>()!;
        glide.ToPos = BeforeStone(place) with { Y = ground };
        glide.Enabled = Candle.Children[0].Active = true;
        area.Enabled = false;
        OfferCandle(false);
        UpdateMemorivaImage();
        _flutterManager?.OnAddCounterClicked();
        _isCandlePlaced = true;
        // Whoever comes back to this stone before the next one finds the button as they left it.
        if (DataConfig.main is { } stone) stone.myglobalvariables.candlestatus = true;
        OnCandlePlaced.Raise();
    }

    /// <summary>Nobody sets a candle down in the stone, nor behind it.</summary>
    private Vector3 BeforeStone(Vector3 place)
    {
        var local = memorial.ToLocal(place);
        return Vector3.Transform(local with { Z = MathF.Min(local.Z, -Clearance) }, memorial.WorldMatrix);
    }
}
