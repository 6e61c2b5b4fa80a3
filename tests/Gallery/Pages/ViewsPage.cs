/*
 * Lays out buttons that open sample views and several of the program's own screens. Build creates
 * the sample views along with the page and ties each button to the Show of its view; only the
 * details further down the stack are made on a tap. The samples hang in a screen of the UI manager
 * and not below the page, so Leaves components pass the page's end on to them. Canvas and document
 * samples share the rows of Fill, whose names let the document's rows be found again.
 */
using Lumavo.Engine;
using Lumavo.General;
using Lumavo.UI;
using Lumavo.UI.Widgets;
using Lumavo.Users;
using Lumavo.Users.Persona.Personas;

namespace Lumavo.Gallery.Pages;

/// <summary>Views of every kind of arrival, one made of a document, and details that lie on each other.</summary>
public static class ViewsPage
{
    private sealed class SampleView : AbstractViewController;

    private static readonly string[] Lines = [.. Enumerable.Range(1, 30).Select(number => $"Entry {number} of the keeper’s log")];

    private static readonly OrientationScalerPreset Scales = new()
    {
        scaleDefinitions = [new(MobileDeviceClassByScreen.iPhoneXXS13, 1, 0.9f), new(MobileDeviceClassByScreen.iPadPro, 0.67f, 0.75f)],
    };

    public static void Build(Node page, Look look)
    {
        var global = GuideRoom.Open();
        var room = global.uiManager.Node.Screen("Sample Views", CanvasOrder.Views);
        // The room belongs to the UI manager's node, so without this it would outlive the page and
        // be added once more on the next visit.
        page.Add(new Leaves(room));
        var card = page.Card(look, "Ways to appear");
        // OnCanvas runs here for each method, not on the tap: a button holds only the Show of a
        // finished view.
        card.Choices([.. Enum.GetValues<ViewAnimationMethod>().Select(method => ($"{method}", (Action)OnCanvas(room, method).Show))]);
        card.Choices([.. Enum.GetValues<ViewAnimationMethod>().Select(method => ($"{method}, a document", (Action)OnDocument(room, method).Show))]);
        // The settings and the camera's introduction are looked up on the tap; the login's
        // controller is read here already, while the page is built.
        page.Card(look, "Details").Choices(
            ("A stack of details", Stack(room).Show),
            ("The settings", () => global.settingsViewController.Show()),
            ("The camera’s introduction", () => global.cameraOnboardingViewController.Show()),
            ("A step in the camera view", Step(room).Show),
            ("The login", global.loginViewController.ShowLoginViewWithBackButton),
            ("A guest’s resting screen", static () => UserManager.CurrentPersona = new Guest()));
    }

    private static ModalPanelBehaviour Step(Node room)
    {
        var panel = ModalPanelBehaviour.Build(room);
        panel.titleText.SetTerm("Look around slowly");
        panel.subtext.SetTerm("The guide looks for houses that it knows.");
        panel.progressBar.Value = 0.6f;
        foreach (var button in (Node[])[panel.doneButton, panel.cancelButton]) button.Get<Button>()!.Click += panel.Hide;
        return panel;
    }

    private static SampleView OnCanvas(Node room, ViewAnimationMethod method)
    {
        var node = room.Child($"{method}");
        var view = new SampleView { animationMethod = method, ClosesOnBack = true };
        Fill(node.ListScreen($"{method}", view.Hide));
        return node.Add(view);
    }

    private static SampleView OnDocument(Node room, ViewAnimationMethod method)
    {
        var node = room.Parent!.Screen($"{method} document", CanvasOrder.Views);
        // This screen is a sibling of the room and would not go with it by itself. So the end is
        // handed on twice: from the page to the room, and from the room to this node.
        room.Add(new Leaves(node));
        var document = node.Add(new UiDocument());
        node.Add(new OrientationUIDocumentScaler(Scales));
        var view = new SampleView { animationMethod = method, ClosesOnBack = true };
        Fill(document.Root.Node.ListScreen($"{method}", view.Hide));
        var state = node.Add(new Scrolling(view, document));
        document.Find(Lines[0])!.Click.Add(state.Greet);
        return node.Add(view);
    }

    private static void Fill(Node column)
    {
        var rows = column.RowCard("Rows");
        // The line becomes the row's name as well, so a row can still be looked up by it after its
        // text has changed.
        foreach (string line in Lines) rows.ListRow("book-open", line).Name = line;
    }

    private static SampleView Stack(Node room)
    {
        var node = room.Child("Stack");
        node.Rect.Fill();
        var view = new SampleView { ClosesOnBack = true };
        // Only the first detail gets the view's Hide, so going back from it closes the whole
        // sample; the deeper ones pop just themselves.
        Detail(1, view.Hide).Create(node).Get<StackedView>()!.isVisible = true;
        return node.Add(view);
    }

    private static Template Detail(int depth, Action? close) => Template.Of($"Detail {depth}", root =>
    {
        var stacked = root.Add(new StackedView());
        var column = root.ListScreen($"Detail {depth}", close ?? stacked.PopView);
        // The next detail is described only on the tap, so the stack has no fixed depth: 1 leads
        // to 2, 2 to 3.
        column.RowCard("Rows").ActionRow("layers", $"On to detail {depth + 1}", () => stacked.OpenStackedSubview(Detail(depth + 1, close: null)));
    });

    /// <summary>Says in the document's first line whether it scrolls.</summary>
    private sealed class Scrolling(AbstractViewController view, UiDocument document) : Component, IUiComponent
    {
        private bool told;

        public void Greet() => document.Find(Lines[1])!.Text = "Tapped";

        protected override void OnUpdate()
        {
            // Starts as false, so the first line keeps its entry until the view first scrolls.
            // From then on the text is written only when the state turns, not on every update.
            if (told == view.IsScrolling()) return;
            told = !told;
            document.Find(Lines[0])!.Text = told ? "It scrolls" : "It rests";
        }
    }

    /// <summary>Takes something along when the page goes.</summary>
    private sealed class Leaves(Node with) : Component
    {
        protected override void OnDestroyed() => with.Destroy();
    }
}
