using System.Numerics;

namespace Lumavo.Engine.Tests.Rendering;

public sealed class SkinWeightsTests
{
    /// <summary>A hundred metres from the origin an error of one 255th moves a corner by 40 centimetres.</summary>
    [Theory]
    [InlineData(1, 4, 1, 0)]
    [InlineData(0.333f, 0.333f, 0.333f, 0)]
    [InlineData(0.1f, 0.25f, 0.3f, 0.35f)]
    public void Weights_add_up_to_one_in_the_steps_of_the_graphics_card(float a, float b, float c, float d)
    {
        var balanced = SkinWeights.Balance(new(a, b, c, d));
        Assert.Equal(255, Enumerable.Range(0, 4).Sum(i => (int)(balanced[i] * 255 + 0.5f)));
        Assert.InRange(Vector4.Distance(balanced, new Vector4(a, b, c, d) / (a + b + c + d)), 0, 0.006f);
    }
}
