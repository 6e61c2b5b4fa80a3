/*
 * Feeds drawing times in milliseconds into PictureQuality and watches which share of the pixels it
 * grants; xUnit builds the class anew for each test, so the field starts fresh.
 */
using Lumavo.Engine.Rendering;

namespace Lumavo.Engine.Tests.Rendering;

public class PictureQualityTests
{
    private readonly PictureQuality quality = new(isSoftware: true);

    [Fact]
    public void What_moves_too_slowly_gets_fewer_pixels_until_it_rests()
    {
        Draw(frames: 5, milliseconds: 60);
        // A quick picture after five slow ones is enough to stay smooth.
        Draw(frames: 1, milliseconds: 20);
        Assert.True(quality.IsSmooth);

        Draw(frames: 12, milliseconds: 60);
        var moving = quality.Share;
        Assert.True(moving < 0.75f && !quality.IsSmooth);

        // Rests answers true once, when the full share is back, and false after that.
        while (!quality.Rests()) { }
        Assert.True(quality.IsSmooth && quality.Share == 1);
        Assert.False(quality.Rests());

        // Moving again brings back the reduced share at once, without another twelve slow
        // pictures.
        quality.Moves();
        Assert.Equal(moving, quality.Share);

        Draw(frames: 200, milliseconds: 5);
        Assert.True(quality.IsSmooth);
    }

    [Fact]
    public void A_graphics_card_always_draws_as_it_should_be()
    {
        var card = new PictureQuality(isSoftware: false);
        for (var i = 0; i < 100; i++) card.Took(200);
        Assert.True(card.IsSmooth && card.Share == 1);
    }

    private void Draw(int frames, double milliseconds)
    {
        for (var i = 0; i < frames; i++) quality.Took(milliseconds);
    }
}
