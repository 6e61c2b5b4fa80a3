/*
 * Builds the memorial in code: stone, plate, ground for candles, sky, ring of panels and screen.
 * Build makes the memorial node first, because the other parts in the scene hang under it, and
 * keeps in fields what is needed later. SetDown moves the candle into CandlesContainer and
 * switches area off; UpdateMemorivaImageAsync fills MemorivaImg and hides the brass.
 */
using System.Numerics;

namespace Lumavo.General;

public sealed partial class PanelsManager
{
    private const string DomeAlpha = "_alpha";
    private const int BehindEverything = 1001, Always = 8;
    private const float PlateWidth = 0.72f, PlateHeight = PlateWidth * 0.62f, PlatePixels = 1000;

    private static readonly Colour DimmedBackground = new(0.2169811f, 0.2169811f, 0.2169811f, 0.6862745f), Dimmed = new(1, 1, 1, 0.3921569f);

    private Node memorial = null!;
    private RawImage MemorivaImg = null!;
    private NamePlate brass = null!;
    private Node CandlesContainer = null!;
    private BoxCollider area = null!;
    private MeshRenderer domeRenderer = null!;
    private StonePanels panels = null!;

    /// <summary>The candles' wave spreads from here.</summary>
    internal Node StoneImage => MemorivaImg.Node;

    /// <summary>The stone's foot lies in the middle, its face looks to the visitor: along -z.</summary>
    private void Build()
    {
        memorial = Node.Child("Memorial");
        memorial.Add(new MeshRenderer { Mesh = MemorialShapes.Stone, SharedMaterial = CandleTemplates.Wax, CastsShadow = false });
        BuildPlate(memorial.Child("Plate"));
        BuildCandles();
        BuildNight(memorial.Child("Dome"));
        panels = StonePanels.Build(memorial);
        BuildScreen();
    }

    private void BuildPlate(Node plate)
    {
        plate.Add(new Canvas { Kind = CanvasKind.World });
        // The rect is 1000 by 620 units; the scale of 0.00072 below brings it to 0.72 by 0.4464 in
        // the memorial's measure. Change the pixels and the plate keeps its size.
        plate.Rect.SizeDelta = new(PlatePixels, PlatePixels * PlateHeight / PlateWidth);
        plate.LocalPosition = new(0, 0.267f, -0.1085f);
        plate.LocalAngles = new(6.1f, 0, 0);
        plate.LocalScale = new(PlateWidth / PlatePixels);
        // Until its picture has come, and where it doesn't.
        var named = plate.Child("Brass");
        named.Rect.Fill();
        brass = NamePlate.Build(named, plate.Rect.SizeDelta);
        var picture = plate.Child("MemorivaImg");
        // This ratio, about 1.61, holds only until a picture arrives and sets its own.
        picture.Add(new AspectFitter { Mode = AspectMode.FitInParent, Ratio = PlateWidth / PlateHeight });
        MemorivaImg = picture.Add(new RawImage { Radii = new(18), TakesTouches = false });
    }

    private void BuildCandles()
    {
        var ground = memorial.Child(CandleArea);
        // SaveCustomTag copies this tag into a GedenkTag, whose text OnFingerDown compares with
        // the same constant.
        ground.Tag = CandleArea;
        // Also whoever taps the stone itself means the ground before it.
        ground.LocalPosition = new(0, 0, -0.5f);
        // In depth it reaches from z = -3 to z = 2, thus also behind the stone; BeforeStone brings
        // such a tap forward to z = -0.34.
        area = ground.Add(new BoxCollider { Size = new(6, 0.01f, 5), Centre = Vector3.Zero });

        CandlesContainer = memorial.Child("Own Candle");
        var left = memorial.Child("Candles");
        // Turned half round, so that its own +z points along the memorial's -z, to the visitor.
        left.LocalAngles = new(0, 180, 0);
        left.Child("Distribution").Add(new CandleDistribution
        {
            candleParent = left, candleTemplate = CandleTemplates.Left, candleMinHeight = 0.2f, candleMaxHeight = 0.29f,
            spacing = 0.11f, bend = 0.014f, displacement = 0.025f,
        });
    }

    private void BuildNight(Node sky)
    {
        // It lies over the street, however near that is, and under all that belongs to the memorial.
        var dome = new Material("Dome") { Queue = BehindEverything };
        dome.Set("_ZTest", (float)Always);
        domeRenderer = sky.Add(new MeshRenderer { Mesh = MemorialShapes.Sky, SharedMaterial = dome, CastsShadow = false });
    }
}
