/*
 * Compares two ways of grading a colour, the camera image shader and CameraLook.Grade, by drawing
 * a one-pixel picture with the shader and calculating the same pixel in code.
 */
namespace Lumavo.Tests.Authoring;

/// <summary>Shadows get their colour from the guide, and the ground below them from the shader.</summary>
public sealed class CameraLookTests() : HostTest(new() { Mode = HostMode.Offscreen })
{
    [Theory]
    [InlineData(50, 50, 50, 0, 0)]
    [InlineData(38, 50, 25, 60, 1)]
    [InlineData(75, 30, 80, 45, 2)]
    [InlineData(60, 70, 50, 100, 3)]
    public void Both_make_the_same_of_a_colour(float brightness, float contrast, float saturation, float amount, int blend)
    {
        var look = new CameraLook(brightness, contrast, saturation, amount, new(0.9f, 0.6f, 0.3f), blend);
        // The look has to be shown before the frame is drawn, as the material itself is given
        // nothing but the picture.
        look.Show();
        var film = new Texture(1, 1);
        film.SetBytes([190, 120, 60, 255]);
        var target = new RenderTexture(8, 8);
        new Node("Camera").Add(new Camera { Target = target, BackgroundPass = new Material("CameraImage") { MainTexture = film } });
        Host.Step(0.1);
        var seen = target.Read().GetPixel(4, 4);
        var made = look.Grade(new(190 / 255f, 120 / 255f, 60 / 255f));
        // The target stores whole steps of a channel, so a difference of 0.01 is allowed.
        foreach (var (one, other) in new[] { (seen.R, made.R), (seen.G, made.G), (seen.B, made.B) }) Assert.Equal(one, other, 0.01f);
    }
}
