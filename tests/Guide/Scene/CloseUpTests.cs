/*
 * Checks that a tap on a model opens the large view only if no other target and no open view
 * claims it. The test's own main camera has the nodes in its line of sight, and every tap goes to
 * the middle of the screen, so what stands there decides the outcome.
 */
using System.Numerics;

namespace Lumavo.Tests.Scene;

public sealed class CloseUpTests : SceneTest
{
    private readonly Camera eye;

    public CloseUpTests() => eye = new Node("Eye") { Position = new(0, 500, 0) }.Add(new Camera { IsMain = true, LayerMask = ~Layers.Mask("Map", CloseUps.LayerName) });

    private Node Stand(string name, float metresAhead)
    {
        var node = new Node(name);
        node.Add(new MeshRenderer { Mesh = Mesh.Box(Vector3.One) });
        node.Position = eye.Node.Position + eye.Node.Forward * metresAhead;
        return node;
    }

    [Fact]
    public void A_model_opens_large_only_where_nothing_else_wants_the_tap()
    {
        Global.stationVisit.Leave();
        Host.Run(1);
        var model = Stand("Model", 3).Add(new ObjectPrefabBehaviour());
        model.Initialize(new() { objectID = "model" }).Forget();
        var behind = Stand("Behind", 6);
        behind.Add(new BoxCollider());
        int taps = 0, openings = 0;
        // Nothing can be drawn here, so the viewer gives up soon after.
        Global.fullscreenMediaViewController.OnViewWillBecomeVisible += () => openings++;
        behind.Add(new TapTarget()).Tapped += () => taps++;

        // The model is nearer, at 3 metres against 6, yet a ray with the camera's mask has to find
        // the node behind it.
        Assert.Equal(behind, Collisions.Nearest(eye.RayAt(new(Screen.Width / 2f, Screen.Height / 2f)), layerMask: eye.LayerMask)?.Node);
        TapMiddle();
        Assert.Equal((1, 0), (taps, openings));
        behind.Destroy();
        Host.Run(0.1);
        TapMiddle();
        // With the target gone, the same tap now reaches the model: taps stay at 1 and openings
        // rise to 1.
        Assert.Equal((1, 1), (taps, openings));
        Global.vedirViewController.Show();
        TapMiddle();
        Assert.Equal(1, openings);
    }

    /// <summary>
    /// A short press counts as a tap; the second afterwards gives a view time to open and be
    /// counted.
    /// </summary>
    private static void TapMiddle()
    {
        InputFeed.Press(0, new(Screen.Width / 2f, Screen.Height / 2f));
        Host.Run(0.05);
        InputFeed.Release(0);
        Host.Run(1);
    }
}
