/*
 * Paints canvases into bitmaps at a quarter of their size and checks both the colours and how much
 * was painted for them. Picture steps the Host and paints, At reads a colour by canvas position,
 * and Cost compares the running counter PaintRun.PaintedPixels around a change. Painting keeps
 * layers between pictures, so what a test sees depends on the pictures taken before. Disposing the
 * canvas layer forces a full painting, which AssertSame holds against the kept one.
 */
using System.Numerics;
using SkiaSharp;

namespace Lumavo.Engine.Tests.Ui;

public sealed class PaintingTests : HostTest
{
    /// <summary>
    /// Four canvas units make one pixel, so places and sizes in multiples of 4 fall on whole pixels
    /// and leave no blended edges.
    /// </summary>
    private const float Sharpness = 0.25f;

    private readonly Node canvas;

    public PaintingTests()
    {
        canvas = new Node("Canvas");
        canvas.Add(new Canvas());
        Host.Step(0.01);
    }

    private static Node Box(Node under, float x, float y, float width, float height, Colour colour)
    {
        var node = under.Child("Box");
        // The tests count y downwards from the top, while anchored positions point up, hence the
        // minus.
        node.Rect.Pin(0, 1, width, height, x, -y);
        node.Add(new Image { Colour = colour });
        return node;
    }

    private static SKBitmap Picture()
    {
        // The step comes first so that layout and animation are settled before painting. The
        // caller owns the bitmap and disposes it.
        Host.Step(0.01);
        return CanvasPainter.Picture(Sharpness, Colour.White);
    }

    /// <summary>Pixels painted by what the action changes.</summary>
    private static long Cost(Action change)
    {
        // The first picture works off whatever is still outstanding, so the difference holds only
        // what the action causes.
        using var before = Picture();
        long painted = PaintRun.PaintedPixels;
        change();
        using var after = Picture();
        return PaintRun.PaintedPixels - painted;
    }

    /// <summary>
    /// SkiaSharp writes a colour as #aarrggbb; cutting three characters drops the sign and the
    /// alpha and leaves rrggbb.
    /// </summary>
    private static Colour At(SKBitmap picture, float x, float y) =>
        Colour.Hex(picture.GetPixel((int)(x * Sharpness), (int)(y * Sharpness)).ToString()[3..]);

    [Fact]
    public void Later_siblings_lie_above_and_masks_groups_and_activity_hold()
    {
        Colour red = Colour.Hex("#FF0000"), blue = Colour.Hex("#0000FF"), green = Colour.Hex("#00FF00");
        var first = Box(canvas, 0, 0, 400, 400, red);
        var second = Box(canvas, 200, 0, 400, 400, blue);
        var mask = Box(canvas, 800, 0, 200, 200, Colour.White);
        mask.Add(new Mask());
        // The child is twice as wide as its mask: at 900 it shows, and at 1100, beyond the mask's
        // edge at 1000, it shows only once the mask is off.
        Box(mask, 0, 0, 400, 400, green);
        using (var picture = Picture())
        {
            Assert.Equal(red, At(picture, 100, 100));
            Assert.Equal(blue, At(picture, 300, 100));
            Assert.Equal(green, At(picture, 900, 100));
            Assert.Equal(Colour.White, At(picture, 1100, 100));
        }
        // Moves red behind blue in the list of children, which puts it on top where they overlap,
        // from 200 to 400.
        first.SiblingIndex = 1;
        mask.Get<Mask>()!.Enabled = false;
        using (var picture = Picture())
        {
            Assert.Equal(red, At(picture, 300, 100));
            Assert.Equal(green, At(picture, 1100, 100));
        }
        first.Active = false;
        second.Add(new CanvasGroup { Alpha = 0 });
        using (var picture = Picture())
        {
            Assert.Equal(Colour.White, At(picture, 100, 100));
            Assert.Equal(Colour.White, At(picture, 300, 100));
        }
    }

    [Theory]
    [InlineData(0, 200, 20, 200, 380)]
    [InlineData(90, 20, 200, 380, 200)]
    [InlineData(180, 200, 380, 200, 20)]
    [InlineData(-90, 380, 200, 20, 200)]
    [InlineData(45, 20, 20, 380, 380)]
    public void A_gradient_runs_the_way_of_its_angle(float angle, float fromX, float fromY, float toX, float toY)
    {
        // Angle 0 runs from top to bottom, 90 from left to right and 45 from the upper left to the
        // lower right corner. The points lie 20 units inside the edges, about 5 percent along the
        // way, which the range of 0.1 allows for.
        Box(canvas, 0, 0, 400, 400, Colour.White).Add(new Gradient { From = Colour.Black, Between = [Colour.Hex("#808080")], To = Colour.White, Angle = angle });
        using var picture = Picture();
        Assert.InRange(At(picture, fromX, fromY).R, 0, 0.1f);
        Assert.InRange(At(picture, 200, 200).R, 0.45f, 0.55f);
        Assert.InRange(At(picture, toX, toY).R, 0.9f, 1);
    }

    /// <summary>Small ones are blurred whole, of large ones only the corners.</summary>
    [Theory]
    [InlineData(120, 120)]
    [InlineData(120, 1200)]
    [InlineData(1600, 1200)]
    public void A_shadow_is_the_same_on_all_sides_and_fades_outwards(float width, float height)
    {
        const float left = 400, top = 400;
        var box = Box(canvas, left, top, width, height, Colour.White);
        box.Add(new Shadow { Colour = Colour.Black, Offset = default, Softness = 80 });
        using var picture = Picture();
        foreach (float distance in (float[])[10, 50, 90])
        {
            float beside = Dark(left - distance, top + height / 2);
            Assert.Equal(beside, Dark(left + width + distance - 1, top + height / 2), 0.04f);
            // Only in a square are the middles of all sides equally far from the corners, where
            // the shadow thins out, so only there must above and beside agree.
            if (width == height) Assert.Equal(beside, Dark(left + width / 2, top - distance), 0.04f);
        }
        Assert.True(Dark(left - 10, top + height / 2) > Dark(left - 50, top + height / 2) + 0.05f);
        Assert.Equal(0, Dark(left - 140, top + height / 2), 0.01f);

        float Dark(float x, float y) => 1 - At(picture, x, y).R;
    }

    [Fact]
    public void Only_what_changed_is_painted()
    {
        for (int i = 0; i < 50; i++) Box(canvas, i % 10 * 200, i / 10 * 200, 180, 180, Colour.Hex("#3366AA"));
        var box = canvas.Children[22];
        // A box of 180 units covers 45 pixels a side; 184 allows one more, so 46 * 46 = 2116. Up
        // to twice that may be painted, far less than the roughly 100,000 pixels of all fifty
        // boxes.
        long one = (long)(184 * Sharpness * 184 * Sharpness);
        Assert.Equal(0, Cost(() => { }));
        Assert.InRange(Cost(() => box.Get<Image>()!.Colour = Colour.Black), one / 2, one * 2);
        Assert.InRange(Cost(() => box.Destroy()), one / 2, one * 2);
    }

    [Theory]
    [InlineData(1, 1)]
    [InlineData(3, 60)]
    public void What_was_hidden_is_there_again_when_it_is_shown(int hidden, int frames)
    {
        for (int i = 0; i < 5; i++) Box(canvas, i * 200, 0, 180, 180, Colour.Black);
        using (Picture()) { }
        canvas.Children[hidden].Active = false;
        // A box hidden for sixty pictures has to return just like one hidden for a single picture.
        for (int i = 0; i < frames; i++) Picture().Dispose();
        canvas.Children[hidden].Active = true;
        using var picture = Picture();
        for (int i = 0; i < 5; i++) Assert.Equal(Colour.Black, At(picture, i * 200 + 90, 90));
    }

    [Fact]
    public void What_changes_in_a_faded_view_has_nothing_drawn_until_the_view_is_back()
    {
        var view = Box(canvas, 0, 0, 400, 400, Colour.White);
        var group = view.Add(new CanvasGroup { Alpha = 0 });
        var stroke = Box(view, 0, 0, 200, 200, Colour.White).Get<Image>()!;
        stroke.ColourTo(Colour.Black, 1);
        Picture().Dispose();
        int seen = CanvasChanges.Version;
        // The colour goes on changing while the view is at alpha 0, but no change is reported for
        // painting. Once the view is back it must show the final black, not the white it had when
        // it faded.
        Host.Run(2);
        Assert.Equal(Colour.Black, stroke.Colour);
        Assert.Equal(seen, CanvasChanges.Version);
        group.Alpha = 1;
        using var picture = Picture();
        Assert.Equal(Colour.Black, At(picture, 100, 100));
    }

    [Fact]
    public void What_keeps_moving_or_fading_is_not_painted_again_and_ends_up_sharp()
    {
        Box(canvas, 0, 0, 2000, 1000, Colour.Hex("#DDCCBB"));
        var sheet = Box(canvas, 100, 100, 600, 600, Colour.White);
        Box(sheet, 40, 40, 300, 100, Colour.Black);
        var group = sheet.Add(new CanvasGroup());
        Box(canvas, 0, 1200, 400, 100, Colour.Black);
        for (int i = 0; i < 4; i++) Cost(() => sheet.Rect.Anchored += new Vector2(8, 0));
        // After four small moves the sheet has a layer of its own, so even a long way down costs
        // no painting, neither for the sheet nor for the background it uncovers.
        Assert.Equal(0, Cost(() => sheet.Rect.Anchored += new Vector2(8, -400)));
        Assert.Equal(0, Cost(() => group.Alpha = 0.5f));
        group.Alpha = 1;

        using var moving = Picture();
        Assert.Equal(Colour.Black, At(moving, 100 + 40 + 40 + 20, 100 + 400 + 40 + 20));
        Assert.NotNull(sheet.Rect.Layer);
        Host.Run(2);
        using var resting = Picture();
        // At rest the layer is given up and the sheet goes back into the canvas, without any
        // visible change.
        Assert.Null(sheet.Rect.Layer);
        AssertSame(resting, moving, "after coming to rest");
    }

    [Fact]
    public void What_fades_in_covers_an_odd_number_of_pixels_to_the_last()
    {
        // 399 pixels cannot be halved evenly, so rounding could lose a row or a column. The
        // samples lie in the middle of the first and the last pixel, where the white frame would
        // show through.
        const float pixel = 1 / Sharpness, size = 399 * pixel;
        var frame = Box(canvas, 0, 0, size, size, Colour.White);
        var view = frame.Child("View");
        view.Rect.Fill();
        view.Add(new Image { Colour = Colour.Black });
        var group = view.Add(new CanvasGroup { Alpha = 0 });
        for (int i = 1; i <= 4; i++) Cost(() => group.Alpha = i / 4f);
        using var picture = Picture();
        Assert.NotNull(view.Rect.Layer);
        foreach (float edge in (float[])[0.5f * pixel, size - 0.5f * pixel])
        {
            Assert.Equal(Colour.Black, At(picture, edge, size / 2));
            Assert.Equal(Colour.Black, At(picture, size / 2, edge));
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_grew_is_soon_as_sharp_as_if_it_had_never_moved(bool isCanvas)
    {
        var card = Box(canvas, 200, 200, 800, 400, Colour.White);
        card.Child("Text").With(text => text.Rect.Fill()).Add(new Label { Text = "The Lighthouse", Size = 90, Colour = Colour.Black });
        if (isCanvas) card.Add(new Canvas());
        for (int journey = 0; journey < 3; journey++)
        {
            // Growing in small steps makes pictures from a smaller scale be reused; the eight
            // pictures at full size afterwards are the time allowed to become sharp again.
            for (float scale = 0.8f; scale < 1; scale += 0.04f) Cost(() => card.LocalScale = new(scale));
            card.LocalScale = Vector3.One;
            for (int i = 0; i < 8; i++) Picture().Dispose();
        }
        using var grown = Picture();
        // Without its layer the canvas is painted from nothing. The painter is called directly,
        // because Picture would step the Host and could change the scene between the two.
        canvas.Rect.Layer!.Dispose();
        using var fresh = CanvasPainter.Picture(Sharpness, Colour.White);
        AssertSame(fresh, grown, "after growing");
    }

    [Fact]
    public void A_nested_canvas_with_a_number_lies_above_its_siblings()
    {
        var nested = Box(canvas, 0, 0, 200, 200, Colour.Hex("#FF0000"));
        var order = nested.Add(new Canvas());
        Box(canvas, 0, 0, 200, 200, Colour.Hex("#0000FF"));
        using (var picture = Picture()) Assert.Equal(Colour.Hex("#0000FF"), At(picture, 100, 100));
        // At first the later sibling covers it; the number lifts it above without changing the
        // order of the children.
        order.SortOrder = 5;
        using (var picture = Picture()) Assert.Equal(Colour.Hex("#FF0000"), At(picture, 100, 100));
    }

    [Fact]
    public void A_text_follows_the_colours_of_its_material()
    {
        var material = new Material("Text");
        var node = canvas.Child("Text");
        node.Rect.Pin(0, 1, 800, 400);
        node.Add(new Label { Text = "■■■", Size = 200, Material = material });
        material.Set("_FaceColor", Colour.Hex("#FF0000"));
        using (var red = Picture()) Assert.Contains(Colour.Hex("#FF0000"), Row(red));
        // Only the material changes here, not the label, so the text has to notice it through the
        // material.
        material.Set("_FaceColor", Colour.Hex("#0000FF"));
        using (var blue = Picture()) Assert.Contains(Colour.Hex("#0000FF"), Row(blue));

        static IEnumerable<Colour> Row(SKBitmap picture) => Enumerable.Range(0, 200).Select(x => At(picture, x * 4, 200));
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    [InlineData(4)]
    public void Painting_only_changes_looks_like_painting_everything(int seed)
    {
        // The fixed seed makes a failing run repeat exactly.
        var random = new Random(seed);
        var nodes = new List<Node> { canvas };
        for (int step = 0; step < 120; step++)
        {
            int changes = random.Next(1, 4);
            for (int i = 0; i < changes; i++) Disturb(nodes, random);
            nodes.RemoveAll(node => node.IsDestroyed);
            // Each step is painted, also when it is not compared, so that errors of partial
            // painting can add up until the full painting of every fourth step shows them.
            using var kept = Picture();
            if (step % 4 != 0) continue;
            canvas.Rect.Layer!.Dispose();
            using var fresh = CanvasPainter.Picture(Sharpness, Colour.White);
            AssertSame(fresh, kept, $"in step {step}");
        }
    }

    private static void Disturb(List<Node> nodes, Random random)
    {
        var node = nodes[random.Next(nodes.Count)];
        var colour = new Colour(random.NextSingle(), random.NextSingle(), random.NextSingle());
        bool isRoot = node.Parent is null;
        // The canvas can only be given new boxes: it has no parent or image for the other cases
        // and must not be destroyed. For a box, two numbers in twelve add a child and four move
        // it.
        switch (random.Next(isRoot ? 2 : 12))
        {
            case 0 or 1:
                var box = Box(node, Place(1600), Place(900), 40 + Place(600), 40 + Place(400), colour);
                if (random.Next(3) == 0) box.Add(new Mask { Radii = new(random.Next(2) * 40) });
                if (random.Next(4) == 0) box.Add(new Shadow { Softness = 40 });
                if (random.Next(3) == 0) box.Child("Text").With(text => text.Rect.Fill()).Add(new Label { Text = "Harbour " + random.Next(99), Colour = Colour.Black });
                nodes.Add(box);
                break;
            case 2 or 3 or 4 or 5: node.Rect.Anchored += new Vector2(Place(80) - 40, Place(80) - 40); break;
            case 6: node.Get<Image>()!.Colour = colour; break;
            case 7: node.Rect.SizeDelta = new(40 + Place(600), 40 + Place(400)); break;
            case 8: (node.Get<CanvasGroup>() ?? node.Add(new CanvasGroup())).Alpha = random.Next(4) / 3f; break;
            case 9: node.Active = !node.Active; break;
            case 10: node.SiblingIndex = random.Next(node.Parent!.Children.Count); break;
            default: node.DestroyNow(); break;
        }

        // Gives multiples of 4 below the limit, which are whole pixels; Place(80) - 40 thus moves
        // by -40 to 36 units.
        int Place(int most) => random.Next(most / 4) * 4;
    }

    /// <summary>Fading in two steps instead of one may differ by a shade; edges by a little more.</summary>
    private static void AssertSame(SKBitmap expected, SKBitmap actual, string when)
    {
        // Counts single channel values, not pixels: 40 may be as few as ten pixels that are off in
        // all four channels.
        int different = 0;
        ReadOnlySpan<byte> a = expected.GetPixelSpan(), b = actual.GetPixelSpan();
        for (int i = 0; i < a.Length; i++)
            if (Math.Abs(a[i] - b[i]) > 6) different++;
        Assert.True(different <= 40, $"{different} values differ {when}.");
    }
}

file static class Placing
{
    /// <summary>
    /// Sets up a node in the middle of a call chain and hands it on, so that its rectangle is
    /// filled before a label is added.
    /// </summary>
    public static Node With(this Node node, Action<Node> set)
    {
        set(node);
        return node;
    }
}
