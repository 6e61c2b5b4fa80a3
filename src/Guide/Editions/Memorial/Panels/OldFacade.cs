/*
 * Builds the old house as a front, a back and two texts, and fills them from a stone's data. Build
 * leaves the root switched off; Fill adds texture, meshes and words and switches it on only if
 * there is a picture. From then on MoveHausFassade glides the front to its place, and
 * DistanceChecker swaps the texts and fades both sides as the visitor comes and goes.
 */
using System.Numerics;

namespace Lumavo.General;

/// <summary>The house as it was: its picture glides from the stone to its place beside it, with words that turn to the visitor.</summary>
internal sealed class OldFacade(Node picture, Node back, Node words) : Component
{
    private const float Height = 2.4f, Opacity = 0.8f, Pixels = 620, Turned = 48, FarSize = 2.4f;

    private static readonly Vector3 Place = new(4.2f, 0, 1.2f), Start = new(0.2f, 0.3f, 0.3f), WordsPlace = new(3.15f, 0.16f, 0.2f);

    /// <summary>Built hidden until there is a picture.</summary>
    public static OldFacade Build(Node under)
    {
        var root = under.Child("Old façade");
        root.Active = false;
        var front = Side(root, "Front");
        var back = Side(front, "Back");
        // The goal lies half the height above Place, at y = 0 + 2.4 / 2 = 1.2. The back is a child
        // of the front and needs no mover of its own.
        var moving = front.Add(new MoveHausFassade { ToPos = Place + Vector3.UnitY * Height / 2, ToRot = Angles.ToRotation(0, Turned, 0) });
        (front.LocalPosition, front.LocalScale) = (Start, new(0.12f));

        var words = root.Child("Words");
        words.LocalPosition = WordsPlace;
        // Near must be made before Far: DistanceChecker takes them as children 0 and 1, and Fill
        // pairs them with its terms in that order.
        Text(words, "Near");
        var far = Text(words, "Far");
        far.Active = false;
        (far.LocalPosition, far.LocalScale) = (Vector3.UnitY * 0.35f, new(FarSize));
        words.Add(new lookatscript());
        root.Add(new DistanceChecker { FassadeText = words, HausFassadeFade = front.Get<PanelFadeIn>() });
        return root.Add(new OldFacade(front, back, words));
    }

    public void Fill(DataConfig stone)
    {
        if (stone.myfassadeImage.fassadeImage.OrNull() is not { } house) return;
        house.MakeMipmaps().Forget();
        // Side gives each side its own material, so the texture has to be set on both.
        picture.Get<MeshRenderer>()!.Material!.MainTexture = back.Get<MeshRenderer>()!.Material!.MainTexture = house;
        picture.Get<MeshRenderer>()!.Mesh = Sheet(house, isMirrored: false);
        back.Get<MeshRenderer>()!.Mesh = Sheet(house, isMirrored: true);
        string name = stone.basicInfo.stonename ?? "";
        // Far is switched off at this point, hence the search through inactive nodes.
        foreach (var (text, term) in words.Children.Zip(["Memoriva.Facade", "Memoriva.FacadeFar"]))
            text.Find<Label>(includeInactive: true)!.Text = Localisation.Translate(term).Replace("{name}", name, StringComparison.Ordinal);
        // Comes last, so that the wait and the fade begin with everything in place.
        Node.Active = true;
    }

    private static Node Side(Node under, string name)
    {
        var side = under.Child(name);
        side.Add(new MeshRenderer { SharedMaterial = new Material("Picture"), CastsShadow = false });
        // ThreeD fades the material instead of a canvas group. The node stays on after a fade-out,
        // so Appear can bring it back.
        side.Add(new PanelFadeIn { ThreeD = true, ToAlpha = Opacity, DisabledAfter = false });
        return side;
    }

    /// <summary>As high as all of them, as wide as the picture wants; the back is the same house seen from behind.</summary>
    private static Mesh Sheet(Texture house, bool isMirrored)
    {
        var mesh = Mesh.Quad();
        // A picture of 800 by 600 becomes 2.4 * 800 / 600 = 3.2 wide, and -3.2 for the back. The
        // negative width swaps left and right and turns the sheet's face round.
        float width = Height * house.Width / house.Height * (isMirrored ? -1 : 1);
        mesh.Positions = [.. mesh.Positions.Select(place => place * new Vector3(width, Height, 1))];
        mesh.Apply();
        return mesh;
    }

    private static Node Text(Node under, string name)
    {
        const float width = 1.4f, height = 0.22f;
        var sheet = under.Sheet(name, width, height, Pixels);
        sheet.Add(new RoundedImage { Colour = Theme.Colour("ViewForegroundColor").WithAlpha(0.82f), Radii = new(0.06f), TakesTouches = false });
        var label = sheet.Field("Text", width - 0.08f, height - 0.04f).Letters("Body", "SurfaceColor");
        label.Align = TextAlign.Centre;
        return sheet;
    }
}
