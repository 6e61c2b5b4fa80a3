/*
 * Checks when scenes are built, held back and replaced. Scenes.Define stores a builder under a
 * name, loading asks for it, and a following frame builds it. Manager writes its creation and its
 * end into a diary, from which the tests read the order of old and new.
 */
namespace Lumavo.Engine.Tests.Core;

public sealed class SceneTests : HostTest
{
    private sealed class Manager : Component
    {
        /// <summary>
        /// Static, so it outlives a single test; each test clears it first.
        /// </summary>
        public static readonly List<string> Diary = [];
        /// <summary>
        /// Says "found" if the search already finds a component during its own OnCreated.
        /// </summary>
        protected override void OnCreated() => Diary.Add(Node.Name + (Scenes.Find<Manager>() is null ? " alone" : " found"));
        protected override void OnDestroyed() => Diary.Add(Node.Name + " destroyed");
    }

    [Fact]
    public void A_held_scene_stays_at_nine_tenths_then_replaces_the_old_one()
    {
        Manager.Diary.Clear();
        Scenes.Define("Old", scene => scene.Root("A").Add(new Manager()));
        Scenes.Define("New", _ => new Node("B").Add(new Manager()));
        Scenes.Load("Old");
        // Load only asks for the scene; the next frame builds it.
        Assert.False(Scenes.IsLoaded("Old"));
        Host.Step(0.1);
        var load = Scenes.LoadInBackground("New", hold: true);
        Host.Run(1);
        // A whole second of frames does not get past 0.9 while the load is held, and "B" is not
        // yet created.
        Assert.Equal(0.9f, load.Progress);
        Assert.Equal(["A found"], Manager.Diary);
        // Kept nodes survive the change of scene, unlike "A".
        Scenes.Keep(new Node("Kept"));
        load.Hold = false;
        Host.Step(0.1);
        Assert.True(load.IsDone);
        Assert.Equal(["A found", "A destroyed", "B found"], Manager.Diary);
        Assert.Equal(["New"], Scenes.Loaded.Select(scene => scene.Name));
        Assert.NotNull(Scenes.FindNode("Kept"));
    }

    [Fact]
    public void A_scene_loaded_again_is_built_after_the_old_one_has_ended()
    {
        Manager.Diary.Clear();
        Scenes.Define("Same", scene =>
        {
            Manager.Diary.Add("built");
            scene.Root("A").Add(new Manager());
        });
        // In the second round the scene is still loaded, so the old "A" has to be destroyed before
        // the builder runs again.
        for (int i = 0; i < 2; i++)
        {
            Scenes.Load("Same");
            Host.Step(0.1);
        }
        Assert.Equal(["built", "A found", "A destroyed", "built", "A found"], Manager.Diary);
    }
}
