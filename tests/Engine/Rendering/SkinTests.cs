using System.Numerics;
using Lumavo.Engine.Rendering;

namespace Lumavo.Engine.Tests.Rendering;

public sealed class SkinTests
{
    /// <summary>A hundred metres from the origin an error of one 255th moves a corner by 40 centimetres.</summary>
    [Theory]
    [InlineData(1, 4, 1, 0)]
    [InlineData(0.333f, 0.333f, 0.333f, 0)]
    [InlineData(0.1f, 0.25f, 0.3f, 0.35f)]
    public void Weights_add_up_to_one_in_the_steps_of_the_graphics_card(float a, float b, float c, float d)
    {
        uint packed = VertexBones.Of((0, 1, 2, 3), new(a, b, c, d)).Weights;
        var parts = new Vector4(packed & 255, packed >> 8 & 255, packed >> 16 & 255, packed >> 24);
        Assert.Equal(255, Vector4.Dot(parts, Vector4.One));
        Assert.InRange(Vector4.Distance(parts / 255, new Vector4(a, b, c, d) / (a + b + c + d)), 0, 0.006f);
    }
}
