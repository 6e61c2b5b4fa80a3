/*
 * Builds small node trees by hand and checks how they are faded, searched and emptied. A fade is
 * started first, then Host.Run or Host.Step moves time on, and only then are the alphas read.
 */
namespace Lumavo.Tests.Foundation;

public class NodeHelperTests : GuideTest
{
    [Fact]
    public void What_fades_by_itself_keeps_its_own_alpha_while_the_whole_fades()
    {
        var top = new Node("Top");
        var group = top.Child("Group").Add(new CanvasGroup { Alpha = 0.8f });
        var material = new Material("Unlit") { MainColour = Colour.White.WithAlpha(0.5f) };
        var renderer = top.Child("Mesh").Add(new MeshRenderer { SharedMaterial = material });
        int done = 0;
        Assert.NotNull(top.FadeAlpha(fadeOut: true, 0.2f, deactivateAsFallback: true, () => done++));
        Host.Run(0.4);
        // The whole fades through Presence, which is kept apart from the own alphas of 0.8 and
        // 0.5. The top stays active despite the fallback, since there was something to fade.
        Assert.Equal((0, 0, 1, true), (group.Presence, renderer.Material!.Presence, done, top.Active));

        group.Alpha = 0;
        group.FadeTo(0.3f, 0.4f);
        top.FadeAlpha(fadeOut: false, 0.2f, deactivateAsFallback: false);
        // 0.6 seconds outlast both fades, the group's own to 0.3 and the whole's back to 1, which
        // run side by side.
        Host.Run(0.6);
        Assert.Equal((0.3f, 0.5f), (group.Alpha, renderer.Material.MainColour.A));
        Assert.Equal((1, 1), (group.Presence, renderer.Material.Presence));
    }

    [Theory]
    [InlineData(true, false, 1)]
    [InlineData(false, true, 0)]
    public void With_nothing_to_fade_only_the_fallback_calls_back(bool fallback, bool staysActive, int calls)
    {
        var node = new Node("Empty");
        int done = 0;
        Assert.Null(node.FadeAlpha(fadeOut: true, 1, fallback, () => done++));
        Assert.Equal((staysActive, 0), (node.Active, done));
        // The fallback switches the node off at once but calls back only when time moves on, so
        // done is still 0 above.
        Host.Run(0.1);
        Assert.Equal(calls, done);
    }

    [Fact]
    public void Showing_a_half_faded_group_starts_from_nothing_and_a_full_one_is_done_at_once()
    {
        var group = new Node("Group").Add(new CanvasGroup { Alpha = 0.5f });
        Assert.NotNull(SceneNodeHelpers.FadeCanvasAlpha(group, show: true, 1));
        Host.Step(0.01);
        // One step of 0.01 in a fade of 1 second stays near 0; begun at 0.5 it would lie outside
        // the range.
        Assert.InRange(group.Alpha, 0, 0.1f);
        Host.Run(1.1);
        bool done = false;
        Assert.Null(SceneNodeHelpers.FadeCanvasAlpha(group, show: true, 1, () => done = true));
        Assert.True(done);
    }

    [Fact]
    public void Children_are_found_parents_first()
    {
        var top = new Node("Top") { Layer = 3 };
        var first = top.Child("First");
        var below = first.Child("Second");
        var second = top.Child("Second");
        below.Tag = second.Tag = "tag";
        second.Active = false;
        Assert.Equal([first, below, second], top.FindChildren(recursive: true, includeInactive: true));
        Assert.Equal([first], top.FindChildren(recursive: false, includeInactive: false));
        Assert.Same(below, top.FindChildByTag("tag", recursive: true));
        // The node below bears the same tag and name one level deeper, yet the direct child is
        // returned, though inactive.
        Assert.Same(second, top.FindChildByTag("tag", "Second"));
        Assert.Same(top, top.FindChildByName("Top"));
        Assert.Null(top.FindChildByName("Top", layer: 0));
        Assert.Null(top.FindChildByName("Top", layer: -2));
        Assert.Same(first, top.FindChildByName(null, name => name.StartsWith('F')));

        top.DeleteChildren("tag", immediate: true);
        Assert.Equal([first], top.Children);
        Assert.True(below.Exists());
        top.DeleteChildren();
        // Without immediate the nodes live on until the next step.
        Assert.True(first.Exists());
        Host.Step(0.1);
        Assert.False(below.Exists());
    }
}
