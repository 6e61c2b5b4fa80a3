namespace Lumavo.General;

// What lies on the screen over the memorial: the button, what to do with a candle, and thanks.
public sealed partial class PanelsManager
{
    private const int Margin = 48;
    private const float ButtonWidth = 720, CardWidth = 880, PortraitSize = 228;

    private Node screen = null!, KerzeUI = null!, KerzeCanvas = null!, hint = null!, greeting = null!;
    private Button kerzeButton = null!;
    private RawImage portrait = null!;
    private TextGraphic greetingsText = null!, candlesAmountText = null!;

    private void BuildScreen()
    {
        screen = new Node("Memorial Screen");
        var free = screen.Screen("Memorial Canvas", CanvasOrder.Camera).Safe();
        BuildButton(free.Child("Foot"));

        // The hint comes first, the greeting second.
        KerzeCanvas = free.Child("KerzeCanvas");
        KerzeCanvas.Rect.Fill();
        BuildHint();
        BuildGreeting();
        KerzeCanvas.Active = false;
    }

    private void BuildButton(Node foot)
    {
        foot.Rect.Pin(0.5f, 0, ButtonWidth, Pieces.ButtonHeight, 0, 2 * Margin);
        kerzeButton = foot.PrimaryButton("Memoriva.LightCandle", PlaceCandle, "flame");
        // Its own colours say that it rests.
        kerzeButton.DisabledTint = Colour.White;
        KerzeUI = kerzeButton.Node;
        KerzeUI.Rect.Fill();
        foot.Active = false;
    }

    private void BuildHint()
    {
        hint = KerzeCanvas.Column("Hint", 12, new Padding(Margin, Margin, 2 * Margin, 3 * Margin), Alignment.UpperCentre);
        hint.Rect.Pin(0.5f, 1, 0, 0);
        hint.Add(new SizeFitter { Horizontal = Fit.Preferred, Vertical = Fit.Preferred });
        Say("Title", "Memoriva.SetDown.Title");
        Say("Body", "Memoriva.SetDown.Text");

        void Say(string textClass, string term)
        {
            var label = hint.Say(textClass, term);
            (label.Colour, label.Align, label.Wraps) = (Colour.White, TextAlign.Centre, false);
        }
    }

    private void BuildGreeting()
    {
        greeting = KerzeCanvas.Card("Greeting", 24);
        // On a phone the way out needs the corner above it.
        bool isPhone = MobileDeviceInfo.GetDeviceType() == MobileDeviceInfo.MobileDeviceType.Phone;
        greeting.Rect.Pin(0.5f, 1, CardWidth, 0, 0, isPhone ? -Pieces.RoundButtonSize - 2 * Margin : -Margin);
        greeting.Add(new SizeFitter { Vertical = Fit.Preferred });
        greeting.Add(new CanvasAppear());
        var frame = greeting.Row("Portrait", alignment: Alignment.MiddleCentre).Sized("Frame", PortraitSize, PortraitSize);
        portrait = frame.Add(new RawImage { Radii = new(PortraitSize / 2), TakesTouches = false });
        greetingsText = greeting.Say("Title", "Popup.Greetings.Greetings");
        candlesAmountText = greeting.Say("Body", "Popup.Greetings.CandlesValue");
        greetingsText.Align = candlesAmountText.Align = TextAlign.Centre;
    }

    /// <summary>Whoever has lit one already sees that it burns.</summary>
    private void OfferCandle(bool isFree)
    {
        kerzeButton.Interactable = isFree;
        kerzeButton.Face!.Colour = isFree ? Theme.Colour(ColorName.PrimaryButtonBackgroundColor) : DimmedBackground;
        foreach (var part in KerzeUI.FindAll<Graphic>())
            if (part != kerzeButton.Face) part.Colour = isFree ? Theme.Colour(ColorName.PrimaryButtonForegroundColor) : Dimmed;
        KerzeUI.Find<RichLabel>()!.SetTerm(isFree ? "Memoriva.LightCandle" : "Memoriva.CandleBurns");
    }
}
