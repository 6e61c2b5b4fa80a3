/*
 * Checks pixels that were really rendered, which is why the base class is given the off-screen
 * mode. Each test places the visitor, switches AR on, lets the host run and then reads the
 * camera's image or a render texture. TakePicture gives one grey byte per pixel. Two pictures are
 * compared by counting the pixels whose shades lie more than 12 apart, so slight differences don't
 * fail a test.
 */
using System.Numerics;
using Lumavo.Engine;
using Lumavo.Engine.Rendering;
using ZXing;
using ZXing.Common;

namespace Lumavo.Simulation.Tests;

/// <summary>The same place, drawn for real.</summary>
public class PictureTests() : PlaceTest(HostMode.Offscreen)
{
    /// <summary>
    /// The visitor stands at x -62, -61.15 and -62.7 and so sees the board at different angles. The
    /// code must be readable from a flipped picture as well as from an unflipped one.
    /// </summary>
    [Theory]
    [InlineData(0, ArMirror.UpsideDown)]
    [InlineData(0.85f, ArMirror.UpsideDown)]
    [InlineData(-0.7f, ArMirror.None)]
    public void The_code_is_read_from_the_drawn_picture(float aside, ArMirror mirror)
    {
        Stand(new Vector2(-62 + aside, -115.8f), 180);
        Await(Place.Errand.LookAt(Place.Find("101")!.Value - new Vector3(0, 0.3f, 0)));
        SwitchArOn();
        Host.Run(1);

        using var image = ArCamera.Current!.TakeImage()!;
        // Alpha8 gives one byte per pixel, row after row without gaps, which is the layout the
        // luminance source reads when its data width equals the image's width.
        var grey = Await(image.Convert(new ArConversion { Format = TextureFormat.Alpha8, Mirror = mirror }));
        var source = new PlanarYUVLuminanceSource(grey, image.Width, image.Height, 0, 0, image.Width, image.Height, false);
        var read = new MultiFormatReader().decode(new BinaryBitmap(new HybridBinarizer(source)), new Dictionary<DecodeHintType, object>
        {
            [DecodeHintType.POSSIBLE_FORMATS] = new List<BarcodeFormat> { BarcodeFormat.QR_CODE },
            [DecodeHintType.TRY_HARDER] = true,
        });
        // The reader answers null when it finds no code; `?.` lets that fail as a comparison
        // instead of an exception.
        Assert.Equal("https://lumavo.example/s#101", read?.Text);
    }

    [Fact]
    public void Walls_hide_content_and_floors_do_not()
    {
        Stand(new Vector2(-62, -115.3f), 180);
        var rig = SwitchArOn();
        var eye = Camera.Main!.Node;
        eye.Add(new ArBackground());
        eye.Add(new ArOcclusion { EnvironmentDepth = ArDepthMode.Medium });
        Host.Run(1);
        var print = Place.Phone.Space.ToSession(Place.Find("101")!.Value);
        // Three tenths of the way from the board to the eye, and below the same distance beyond
        // the board. With the eye 2 metres away that is 0.6 metres before it and 0.6 behind.
        var before = Show(print + (eye.Position - print) * 0.3f);
        var behind = Show(print + (print - eye.Position) * 0.3f);
        Assert.True(before > 0.95f, "What stands before the board must be seen.");
        Assert.True(behind < 0.5f, "What stands behind the board must be hidden.");

        // Draws a magenta ball at the point and answers how magenta its pixel is: 1 for the pure
        // colour, 0 for any grey, since red, green and blue are then equal. The material is unlit,
        // so light and shade don't change the number.
        float Show(Vector3 at)
        {
            var thing = rig.Child("Thing");
            thing.Position = at;
            thing.Add(new MeshRenderer { Mesh = Mesh.Sphere(0.03f), SharedMaterial = new Material("Unlit") { MainColour = new Colour(1, 0, 1) } });
            var target = new RenderTexture(320, 200);
            // Set before the point is projected, because the screen position found below is used
            // as a pixel of this texture.
            Camera.Main!.Target = target;
            Host.Run(0.1);
            Camera.Main.RenderOnce();
            var seen = Camera.Main.WorldToScreen(at);
            var picture = target.Read();
            var pixel = picture.GetPixel((int)seen.X, (int)seen.Y);
            // Must be gone before the next call, or the first ball would still be in the second
            // picture.
            thing.DestroyNow();
            return Math.Min(pixel.R, pixel.B) - pixel.G;
        }
    }

    [Fact]
    public void The_town_looks_the_same_whatever_the_app_has_drawn_before()
    {
        Stand(new Vector2(-62, -115), 60);
        var rig = SwitchArOn();
        Host.Run(1);
        var (before, _) = TakePicture();
        var mirrored = rig.Child("Mirrored");
        // A negative scale on one axis turns the winding of the triangles round. A renderer that
        // kept this setting would draw the town differently afterwards.
        mirrored.LocalScale = new(-1, 1, 1);
        mirrored.Position = Camera.Main!.Node.Position + Camera.Main.Node.Forward * 3;
        mirrored.Add(new MeshRenderer { Mesh = Mesh.Sphere(0.5f) });
        Camera.Main.Target = new RenderTexture(320, 200);
        Camera.Main.RenderOnce();
        Host.Run(0.1);
        var (after, _) = TakePicture();
        // The hand that holds the phone never rests, so edges move a little.
        int changed = before.Where((grey, i) => Math.Abs(grey - after[i]) > 12).Count();
        Assert.True(changed < before.Length / 20, $"{100 * changed / before.Length} % of the picture have changed.");
    }

    [Fact]
    public void The_sun_does_not_shine_through_a_roof()
    {
        // What lies flat on the screen is drawn without looking at distances.
        new Node("View").Add(new Canvas()).Node.Add(new Image());
        Host.Step(0.1);
        // Has the flat image drawn before the house is loaded, so that a setting it left behind
        // would show in the picture taken later.
        Host.Screenshot();
        Place.GoTo(Path.Combine(Town, "..", "house"));
        Stand(new Vector2(11.4f, -1.2f), 130);
        Await(Place.Errand.LookAt(new Vector3(13, 0.75f, -2.9f)));
        SwitchArOn();
        Host.Run(1);
        var (picture, width) = TakePicture();
        // Half the length plus half a row is the middle of the picture: with 4 by 2 pixels, (8 +
        // 4) / 2 = 6, which is column 2 of row 1.
        int table = picture[(picture.Length + width) / 2];
        Assert.InRange(table, 130, 180);
    }

    [Fact]
    public void A_town_made_ready_beside_the_frames_looks_like_one_made_at_once()
    {
        var atOnce = Look();
        Uploads.Start();
        Assert.True(Uploads.AreBeside);
        // Loads the town once more, now with uploads running beside the frames; without this the
        // second look would show the town already made.
        Place.GoTo(Town);
        var beside = Look();
        int changed = atOnce.Where((grey, i) => Math.Abs(grey - beside[i]) > 12).Count();
        Assert.True(changed < atOnce.Length / 100, $"{100 * changed / atOnce.Length} % of the picture are different.");

        byte[] Look()
        {
            Stand(new Vector2(-62, -115), 60);
            var rig = SwitchArOn();
            Host.Run(1);
            var (picture, _) = TakePicture();
            // The second look needs a rig of its own, so the first must not stay.
            rig.DestroyNow();
            return picture;
        }
    }

    /// <summary>Shades of grey.</summary>
    private static (byte[] Pixels, int Width) TakePicture()
    {
        using var image = ArCamera.Current!.TakeImage()!;
        return (Await(image.Convert(new ArConversion { Format = TextureFormat.Alpha8 })), image.Width);
    }
}
