namespace Lumavo.UI;

public sealed partial class IdleScreenBehaviour
{
    private const string Ink = nameof(ColorName.OnboardingForegroundColor);

    public static IdleScreenBehaviour Build(Node ui)
    {
        var canvas = ui.Screen("Idle Canvas", CanvasOrder.Idle);
        var screen = canvas.Child("Idle Screen");
        screen.Rect.Fill();
        screen.Add(new Image { Colour = Theme.Colour(ColorName.OnboardingBackgroundColor) });
        Film.Still(screen);
        OnboardingController.Shade(screen);

        var foot = screen.Safe().Row("Foot", 0, new Padding(60), Alignment.LowerLeft);
        foot.Rect.Fill();
        var words = foot.Column("Words", 30);
        words.Add(new LayoutElement { MinimumWidth = 0, PreferredWidth = 1260, FlexibleWidth = 0 });
        words.Say("Display", "Idle.Title", Ink);
        words.Say("Body", "Idle.Text", Ink);
        var login = words.QuietButton("Idle.Login", colour: Ink);
        login.Node.Find<RichLabel>()!.Align = TextAlign.Start;

        var dark = canvas.Child("Dark");
        dark.Rect.Fill();
        dark.Add(new Image { Colour = Colour.Black, TakesTouches = false });
        var idle = canvas.Add(new IdleScreenBehaviour(screen.Add(new CanvasGroup()), dark.Add(new CanvasGroup { Alpha = 0, BlocksInput = false })));
        login.Click += idle.OnLoginButton;
        return idle;
    }
}
