using Lumavo.Engine;
using Lumavo.General;
using Lumavo.UI.Widgets;

namespace Lumavo.Tests.UI;

public sealed class ViewTests : GuideTest
{
    private sealed class Plain : AbstractViewController;

    private readonly List<string> diary = [];
    private readonly Plain view;

    public ViewTests()
    {
        Enter("self-guided");
        view = new Node("View").Add(new Plain());
        view.OnViewWillBecomeVisible += () => diary.Add("will show");
        view.OnViewDidBecomeVisible += () => diary.Add("shown");
        view.OnViewWillBecomeInvisible += () => diary.Add("will hide");
        view.OnViewDidBecomeInvisible += () => diary.Add("hidden");
    }

    [Fact]
    public void A_view_tells_of_its_way_in_and_out()
    {
        view.Show(true, () => diary.Add("callback"));
        Assert.False(view.isVisible);
        Host.Run(0.5);
        Assert.True(view.isVisible);
        view.Hide();
        Host.Run(0.5);
        Assert.Equal(["will show", "callback", "shown", "will hide", "hidden"], diary);
        Assert.False(view.Node.Active);
        Assert.DoesNotContain(view, Global.Instance!.uiManager!.openViewControllers);
    }

    [Theory]
    [InlineData(0), InlineData(1), InlineData(5)]
    public void Hiding_a_view_on_its_way_in_leaves_it_hidden(int framesBetween)
    {
        view.Show();
        for (int i = 0; i < framesBetween; i++) Host.Step(1 / 60.0);
        view.Hide();
        Host.Run(1);
        Assert.False(view.isVisible);
        Assert.Equal(["will show", "will hide", "hidden"], diary);
        Assert.Equal(0, Global.Instance!.uiManager!.ViewControllersAnimating);
        Assert.DoesNotContain(view, Global.Instance.uiManager.openViewControllers);
    }
}
