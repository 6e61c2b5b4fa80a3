/*
 * Builds a tree as a trunk and balls of leaves, in a fine and a plain form. Build draws a seed
 * from the spot where the tree stands and uses it to choose between a slim poplar and a round
 * linden. Kind, colour and lean come from that seed and not from the level of detail, so both
 * forms of one tree match. Moving a tree can therefore change how it looks.
 */
using System.Numerics;

namespace Lumavo.Simulation.Town;

/// <summary>Trees like those of an architect's model: a trunk and a few soft balls of leaves.</summary>
public static class Tree
{
    public static void Build(Shape shape, Vector3 foot, float height, bool fine)
    {
        var seed = Chance.Seed(foot.Flat());
        var leaf = Chance.Pick(seed, 1, Palette.Crowns);
        // A tree of 8 m or less is a linden without a draw.
        if (height > 8 && Chance.Of(seed, 2) < 0.3f) BuildPoplar(shape, foot, height, leaf, seed, fine);
        else BuildLinden(shape, foot, height, leaf, seed, fine);
    }

    private static void BuildLinden(Shape shape, Vector3 foot, float height, Rgb leaf, int seed, bool fine)
    {
        var trunk = height * 0.36f;
        // The second argument of Chance tells the draws of one seed apart; reusing a number would
        // tie two traits together.
        var lean = new Vector3(Chance.Signed(seed, 3) * 0.25f, 0, Chance.Signed(seed, 4) * 0.25f);
        var crown = height * 0.33f;
        var middle = foot + lean + new Vector3(0, trunk + crown * 0.78f, 0);
        // The trunk starts 0.3 below the foot, so it doesn't hover on a slope, and its open end is
        // hidden inside the crown.
        shape.Post(
            foot - new Vector3(0, 0.3f, 0), foot + lean + new Vector3(0, trunk + crown * 0.4f, 0),
            height * 0.026f, height * 0.016f, fine ? 7 : 4, Palette.DarkTimber, closed: false);
        if (!fine)
        {
            // One larger ball, set a little higher, stands in for the whole cluster, so the
            // outline changes little between the two forms.
            shape.Ball(
                middle + new Vector3(0, crown * 0.1f, 0), new Vector3(crown * 1.04f, crown * 0.95f, crown * 1.04f), 3,
                leaf * 0.72f, leaf * 1.08f, Stuff.Leaves, 0.08f, seed);
            return;
        }
        shape.Ball(middle, new Vector3(crown * 0.9f, crown * 0.8f, crown * 0.9f), 6, leaf * 0.7f, leaf * 1.05f, Stuff.Leaves, 0.07f, seed);
        for (var i = 0; i < 4; i++)
        {
            // 1.57 is about a quarter turn, which spreads the four balls round the crown; the draw
            // turns them together.
            var (sin, cos) = MathF.SinCos(i * 1.57f + Chance.Of(seed, 5) * 6);
            var size = crown * Chance.Between(seed, 6 + i, 0.48f, 0.66f);
            var at = middle + new Vector3(cos * crown * 0.52f, crown * Chance.Between(seed, 12 + i, -0.1f, 0.5f), sin * crown * 0.52f);
            shape.Ball(at, new Vector3(size, size * 0.86f, size), 5, leaf * 0.76f, leaf * 1.12f, Stuff.Leaves, 0.09f, seed + i);
        }
    }

    private static void BuildPoplar(Shape shape, Vector3 foot, float height, Rgb leaf, int seed, bool fine)
    {
        shape.Post(
            foot - new Vector3(0, 0.3f, 0), foot + new Vector3(0, height * 0.3f, 0),
            height * 0.02f, height * 0.014f, fine ? 6 : 4, Palette.DarkTimber, closed: false);
        // At a height of 10 the leaves reach from 1.4 to 10.2 and so cover the trunk's end at 3.
        shape.Ball(
            foot + new Vector3(0, height * 0.58f, 0), new Vector3(height * 0.13f, height * 0.44f, height * 0.13f),
            fine ? 8 : 4, leaf * 0.68f, leaf * 1.05f, Stuff.Leaves, 0.08f, seed);
    }
}
