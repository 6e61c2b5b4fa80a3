/*
 * Checks a door into another world: who counts as having gone through, what is visible through the
 * opening, and which shaders an object behind it gets. The constructor puts the eye before the
 * door and builds the door with a threshold, an opening and two quads, one behind it and one in
 * front. Walk then moves the eye from place to place, and IsInside tells what the portal made of
 * the way so far, so the order of the places matters.
 */
using System.Numerics;

namespace Lumavo.Tests.Interactive;

public sealed class PortalTests : InteractiveTest
{
    private readonly Node door;

    public PortalTests()
    {
        Eye = new(0, 1, -2);
        // The nodes end with a comma because PutUp appends its log node to them.
        door = PutUp("""{"type": "Portal", "portal": "opening", "environmentRoot": "world", "portalCollider": "threshold"}""", """
            {"id": "opening", "parent": "thing", "rotation": [-90, 0, 0], "components": [{"type": "MeshRenderer", "mesh": "plane"}]},
            {"id": "threshold", "parent": "thing", "components": [{"type": "BoxCollider", "size": [1, 2, 1], "isTrigger": true}]},
            {"id": "world", "parent": "thing", "components": [{"type": "AudioSource", "loops": true}]},
            {"id": "far", "parent": "world", "position": [0, 0, 3], "components": [{"type": "MeshRenderer", "mesh": "quad"}]},
            {"id": "near", "parent": "world", "position": [0, 0, -1], "components": [{"type": "MeshRenderer", "mesh": "quad"}]},
            """);
        Host.Run(0.1);
    }

    private bool IsInside => door.Get<Portal>()!.IsInside;

    /// <summary>
    /// The eye jumps from place to place without anything between, and each stop lasts long enough
    /// for the portal to notice it.
    /// </summary>
    private static void Walk(params Vector3[] way)
    {
        foreach (var at in way)
        {
            Eye = at;
            Host.Run(0.1);
        }
    }

    [Fact]
    public void Whoever_walks_through_stands_in_the_other_world_and_comes_back_the_same_way()
    {
        // The eye was at the opening just before, so the step counts as going through although it
        // ends at a height of 5, far above the threshold.
        Walk(new(0, 1, -0.1f), new(0, 5, 0.1f));
        Assert.True(IsInside);
        Assert.False(Global.arSetupManager!.arCamera.HasSolidBackground);
        Walk(new(0, 1, 2), new(0, 1, 0.1f), new(0, 1, -0.1f));
        Assert.False(IsInside);
    }

    [Fact]
    public void Whoever_walks_round_the_frame_sees_only_a_frame()
    {
        // At x = 3 the way passes beside the threshold, which is 1 wide, so changing sides there
        // doesn't count. From behind, the opening itself isn't drawn.
        Walk(new(3, 1, -0.1f), new(3, 1, 0.1f), new(0, 1, 2));
        Assert.Equal((false, false), (IsInside, door.FindNode("opening")!.Get<Renderer>()!.Visible));
    }

    /// <summary>
    /// The eye is at z = -2, so the quad at -1 stands between it and the door and must stay hidden,
    /// while the one at 3 is seen.
    /// </summary>
    [Fact]
    public void What_stands_before_the_opening_is_never_part_of_the_other_world() =>
        Assert.Equal((true, false), (door.FindNode("far")!.Get<Renderer>()!.Visible, door.FindNode("near")!.Get<Renderer>()!.Visible));

    [Fact]
    public void Editing_puts_the_other_world_back_behind_its_door()
    {
        Walk(new Vector3(0, 1, 0.1f));
        Assert.True(IsInside);
        // No time passes before the check, so opening the toolbar has to lead the visitor out at
        // once.
        Global.editToolbar.Show(true);
        Assert.False(IsInside);
    }

    [Theory]
    [InlineData("Lit", 1, 0, "Lumavo/SimpleStencil", 0)]
    [InlineData("Lit", 0.5f, 0, "Lumavo/SimpleStencilAlpha", 0)]
    [InlineData("Particle", 0.5f, 0, "Lumavo/SimpleStencilParticle", 0)]
    [InlineData("Lit", 1, 1.05f, "Lumavo/SimpleStencil", 1)]
    public void An_object_behind_the_door_joins_that_world(string shader, float alpha, float mode, string expected, float cut)
    {
        var node = Scene.Child("boat");
        var material = new Material(shader) { MainColour = Colour.White.WithAlpha(alpha) };
        material.Set("_Mode", mode);
        var renderer = node.Add(new MeshRenderer { SharedMaterial = material });
        // The boat is moved behind the door before activation, which is when its material is
        // swapped. The shader follows from the old one and its alpha; a _Mode of 1.05 instead of 0
        // adds the alpha clip.
        node.LocalPosition = new(0, 0, 2);
        node.Add(new PortalObjectMaterialSwapper()).OnSceneActivated();
        Assert.Equal((expected, cut, 1),
            (renderer.SharedMaterial!.Shader.Name, renderer.SharedMaterial.GetFloat("_AlphaClip"), renderer.SharedMaterial.GetFloat("_PortalWorldRef")));
    }
}
