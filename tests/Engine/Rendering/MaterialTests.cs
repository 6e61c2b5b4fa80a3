/*
 * Checks how materials find their values and shaders, and how renderers share materials or get
 * their own. A value is looked up in the material, then among the global ones, then in the
 * shader's defaults. Names may be aliases, and a renderer goes on using the shared material until
 * its own is asked for.
 */
using System.Numerics;

namespace Lumavo.Engine.Tests.Rendering;

public sealed class MaterialTests : HostTest
{
    [Fact]
    public void A_new_shader_keeps_the_values_and_reads_each_name_in_its_own_type()
    {
        var material = new Material("Picture");
        material.Set("_TintColor", new Colour(1, 0, 0));
        material.Set("_Cutoff", 0.25f);

        material.Shader = Shader.Find("SimpleStencil")!;
        // This shader has a number under the name that is a colour in "Picture".
        Assert.Equal(1, material.GetFloat("_TintColor"));
        material.Set("_TintColor", 0.5f);
        Assert.Equal(0.25f, material.GetFloat("_Cutoff"));

        material.Shader = Shader.Find("Picture")!;
        // The number set meanwhile has not replaced the colour: values of different types under
        // one name are kept apart.
        Assert.Equal(new Colour(1, 0, 0), material.GetColour("_TintColor"));
    }

    [Fact]
    public void Unset_values_come_from_the_global_ones_then_from_the_shader()
    {
        var material = new Material("CameraImage");
        // Nothing is set yet, so 50 is the shader's default. The global 70 then goes before it,
        // and the material's own 20 before both.
        Assert.Equal(50, material.GetFloat("ca_brightness"));

        Shader.SetGlobal("ca_brightness", 70f);
        Assert.Equal(70, material.GetFloat("ca_brightness"));
        Assert.Equal(70, Shader.GetGlobalFloat("ca_brightness"));

        material.Set("ca_brightness", 20f);
        Assert.Equal(20, material.GetFloat("ca_brightness"));
    }

    [Theory]
    [InlineData("Lit", "_Color", true)]
    [InlineData("Lit", "_BaseColor", true)]
    [InlineData("MapMarker", "_BaseColor", true)]
    [InlineData("MapMarker", "_Color", false)]
    [InlineData("Video", "_BackColor", true)]
    [InlineData("Lit", "_StencilComp", false)]
    public void Materials_know_what_their_shader_takes(string shader, string property, bool has)
    {
        Assert.Equal(has, new Material(shader).Has(property));
        // Asking by the number of a property must give the same answer as asking by its name.
        Assert.Equal(has, new Material(shader).Has(Shader.PropertyId(property)));
    }

    [Fact]
    public void Shaders_and_keywords_answer_to_the_names_that_the_app_gives_them()
    {
        // The alias has to exist before a material is made by that name.
        Shader.Alias("Town/Wall", "Lit");
        Shader.AliasKeyword("CUT", "_ALPHATEST_ON");
        var material = new Material("Town/Wall");
        material.SetKeyword("CUT");

        Assert.Equal("Town/Wall", material.Shader.Name);
        // The keyword was set under its alias and is found under its real name.
        Assert.True(material.HasKeyword("_ALPHATEST_ON"));
        Assert.Null(Shader.Find("Town/Roof"));
    }

    [Fact]
    public void A_renderer_gets_a_material_of_its_own_when_it_first_asks()
    {
        var shared = new Material("Lit") { MainColour = Colour.White };
        var first = new Node("First").Add(new MeshRenderer { SharedMaterial = shared });
        var second = new Node("Second").Add(new MeshRenderer { SharedMaterial = shared });

        // Reading Material makes the copy, so the change to black stays with this renderer. From
        // then on SharedMaterial gives the copy as well, while the second renderer keeps the
        // shared one.
        first.Material!.MainColour = Colour.Black;
        Assert.Same(first.Material, first.SharedMaterial);
        Assert.Same(shared, second.SharedMaterial);
        Assert.Equal(Colour.White, shared.MainColour);
    }

    [Fact]
    public void A_sprite_reads_as_its_materials_main_texture()
    {
        Texture one = new(4, 4), other = new(8, 8);
        var renderer = new Node("Picture").Add(new SpriteRenderer { Sprite = new Sprite(one) });
        Assert.Same(one, renderer.Material!.MainTexture);

        renderer.Sprite = new Sprite(other);
        // The material already exists by now, so its main texture has to follow when the sprite
        // changes.
        Assert.Same(other, renderer.Material!.MainTexture);
        // 8 pixels measure 0.08, which makes 100 pixels to a unit.
        Assert.Equal(new Vector3(0.08f, 0.08f, 0), renderer.LocalBounds.Size);
    }
}
