/*
 * Follows views through showing, hiding, Escape and the swipe back. Make builds a bare view whose
 * four events write into one diary, and the tests compare that diary with the expected order.
 * Animations move on only while the host runs or steps, so the length of a Run decides whether a
 * view is still on its way or has arrived. The swipe test builds its own stack of two views and
 * feeds it touches.
 */
namespace Lumavo.Tests.UI;

public sealed class ViewTests : GuideTest
{
    /// <summary>
    /// Adds nothing of its own, so the tests see the behaviour of the base class alone.
    /// </summary>
    private sealed class Plain : AbstractViewController;

    private readonly List<string> diary = [];

    public ViewTests() => Enter("self-guided");

    private static UIManager Manager => Global.Instance.uiManager;

    [Theory]
    [InlineData(ViewAnimationMethod.Fade, false), InlineData(ViewAnimationMethod.SlideFromBottom, false)]
    [InlineData(ViewAnimationMethod.Fade, true), InlineData(ViewAnimationMethod.SlideFromBottom, true)]
    public void A_view_tells_of_its_way_in_and_out(ViewAnimationMethod method, bool isDocument)
    {
        var view = Make(method, isDocument);
        view.Show(true, () => diary.Add("callback"));
        // Show only begins the way in; the view counts as visible once the animation has ended.
        Assert.False(view.isVisible);
        Host.Run(0.5);
        Assert.True(view.isVisible);
        view.Hide();
        Host.Run(0.5);
        // The caller's callback comes before the event that tells of the view's arrival.
        Assert.Equal(["will show", "callback", "shown", "will hide", "hidden"], diary);
        // A document view is switched off at its document's root, another at its own node.
        Assert.False((isDocument ? view.Node.Get<UiDocument>()!.Root.Node : view.Node).Active);
        Assert.DoesNotContain(view, Manager.openViewControllers);
    }

    /// <summary>
    /// With 0 the view is hidden before a single frame has passed; 5 frames are about 0.08 seconds,
    /// still within the fade.
    /// </summary>
    [Theory]
    [InlineData(0, false), InlineData(1, false), InlineData(5, false), InlineData(5, true)]
    public void Hiding_a_view_on_its_way_in_leaves_it_hidden(int framesBetween, bool isDocument)
    {
        var view = Make(ViewAnimationMethod.Fade, isDocument);
        view.Show();
        for (int i = 0; i < framesBetween; i++) Host.Step(1 / 60.0);
        view.Hide();
        Host.Run(1);
        Assert.False(view.isVisible);
        // No "shown" may turn up: the way in that was broken off must not report its end later.
        Assert.Equal(["will show", "will hide", "hidden"], diary);
        Assert.Equal(0, Manager.ViewControllersAnimating);
        Assert.DoesNotContain(view, Manager.openViewControllers);
    }

    /// <summary>Pressed again while the first one goes, it is the same step.</summary>
    [Fact]
    public void Escape_closes_also_what_is_still_on_its_way_in()
    {
        var (below, view) = (Make(ViewAnimationMethod.Fade, isDocument: false), Make(ViewAnimationMethod.Fade, isDocument: false));
        below.ClosesOnBack = view.ClosesOnBack = true;
        below.Show();
        Host.Run(0.5);
        // The first round presses Escape once, 0.05 seconds into the way in. The second presses
        // after 0.4 seconds and again 0.05 seconds after letting go. Both must close the upper
        // view and leave the lower one open.
        foreach (double[] pauses in (double[][])[[0.05], [0.4, 0.05]])
        {
            view.Show();
            foreach (double pause in pauses)
            {
                Host.Run(pause);
                InputFeed.KeyDown(Key.Escape);
                Host.Run(0.05);
                InputFeed.KeyUp(Key.Escape);
            }
            Host.Run(1);
            Assert.Equal((false, true), (view.isVisible, below.isVisible));
        }
    }

    [Fact]
    public void Who_hears_that_a_view_is_gone_may_show_it_again()
    {
        var view = Make(ViewAnimationMethod.Instant, isDocument: false);
        view.Show();
        // Shows the view from within the callback of its own hiding. Being instant, it all happens
        // inside this call, so no Run follows, and the view must be listed once, neither lost nor
        // doubled.
        view.Hide(view.Show);
        Assert.True(view.isVisible);
        Assert.Single(Manager.openViewControllers, open => open == view);
    }

    /// <summary>
    /// In English a start at 90 counts and one at 110 is too far in; 360 to the right is enough,
    /// 290 is not. Arabic begins its lines at the right, so there 370 to the left from 2470 goes
    /// back, and the swipe that works in English does nothing.
    /// </summary>
    [Theory]
    [InlineData("en", 90, 450, true)]
    [InlineData("en", 110, 500, false)]
    [InlineData("en", 90, 380, false)]
    [InlineData("ar", 2470, 2100, true)]
    [InlineData("ar", 90, 450, false)]
    public void A_swipe_from_the_edge_where_lines_begin_goes_back(string language, int from, int to, bool goesBack)
    {
        Localisation.CurrentLanguage = language;
        var canvas = new Node("Canvas");
        canvas.Add(new Canvas { SortOrder = 200 });
        var first = canvas.Child("First");
        first.Rect.Fill();
        var stack = first.Add(new StackedView { isVisible = true });
        var second = stack.PushView(Template.Of("Second", static root => root.Rect.Fill()), deferAnimation: false);
        Host.Run(0.5);
        InputFeed.Press(0, new(from, 600));
        Host.Run(0.05);
        InputFeed.Move(0, new(to, 600));
        Host.Run(0.05);
        InputFeed.Release(0);
        Host.Run(0.6);
        Assert.Equal(goesBack, !second.Exists());
        // The view beneath must have come to rest at its place, not partway along the swipe.
        if (goesBack) Assert.Equal(0, first.Rect.Anchored.X);
    }

    /// <summary>
    /// The document has to be on the node before the controller is added. Views made within one
    /// test share the diary, which doesn't say which of them wrote a line.
    /// </summary>
    private Plain Make(ViewAnimationMethod method, bool isDocument)
    {
        var node = new Node("View");
        if (isDocument) node.Add(new UiDocument());
        var view = node.Add(new Plain { animationMethod = method });
        view.OnViewWillBecomeVisible += () => diary.Add("will show");
        view.OnViewDidBecomeVisible += () => diary.Add("shown");
        view.OnViewWillBecomeInvisible += () => diary.Add("will hide");
        view.OnViewDidBecomeInvisible += () => diary.Add("hidden");
        return view;
    }
}
