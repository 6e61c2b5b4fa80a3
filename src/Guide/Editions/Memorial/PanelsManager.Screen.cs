using System.Numerics;

namespace Lumavo.General;

// What lies on the screen over the memorial: the button, what to do with a candle, and thanks.
public sealed partial class PanelsManager
{
    private const int Margin = 48, BelowWayOut = -1;
    private const float CardWidth = 960, PortraitSize = 228;

    private static readonly Vector2 NameSize = new(PortraitSize * 1.7f, PortraitSize);

    private Node screen = null!, canvas = null!, KerzeUI = null!, KerzeCanvas = null!, hint = null!, greeting = null!;
    private Button kerzeButton = null!;
    private CoveringPicture portrait = null!;
    private NamePlate portraitName = null!;
    private TextGraphic greetingsText = null!, candlesAmountText = null!;

    private void BuildScreen()
    {
        screen = new Node("Memorial Screen");
        canvas = screen.Screen("Memorial Canvas", CanvasOrder.Camera);
        canvas.Get<Canvas>()!.SortOrder = BelowWayOut;
        var free = canvas.Safe();
        BuildButton(free);

        // The hint comes first, the greeting second.
        KerzeCanvas = free.Child("KerzeCanvas");
        KerzeCanvas.Rect.Fill();
        BuildHint();
        BuildGreeting();
        KerzeCanvas.Active = false;
    }

    private void BuildButton(Node under)
    {
        kerzeButton = under.ButtonAtFoot("Memoriva.LightCandle", PlaceCandle, "flame");
        // Its own colours say that it rests.
        kerzeButton.DisabledTint = Colour.White;
        KerzeUI = kerzeButton.Node;
        KerzeUI.Parent!.Rect.InReadingOrder();
        KerzeUI.Parent.Active = false;
    }

    /// <summary>While the stone's name lies behind the button, that stands aside; an upright phone has no room for it.</summary>
    private void LetStoneBeRead()
    {
        if (Global.arSetupManager?.arCamera is not { } camera) return;
        // The name is narrower than the button.
        const float leastShare = 0.75f;
        var foot = KerzeUI.Parent!.Rect;
        float aside = Margin - (canvas.Rect.Width - foot.Width) / 2;
        var name = camera.WorldToViewport(StoneImage.Position);
        bool hasRoom = -aside >= leastShare * foot.Width, isCovered = name is { X: > 0.25f and < 0.75f, Y: < 0.27f, Z: > 0 };
        foot.Anchored = foot.Anchored with { X = float.Lerp(foot.Anchored.X, hasRoom && isCovered ? aside : 0, Sixtieths.Share(0.15f)) };
    }

    /// <summary>White words beside the way out; behind them the picture fades into the dark, up to the screen's edge.</summary>
    private void BuildHint()
    {
        const int above = 300, fading = 220;
        const int side = above + (int)Pieces.RoundButtonSize + Margin;
        hint = KerzeCanvas.Column("Hint", 12, new Padding(side, side, above + Margin, fading), Alignment.UpperCentre);
        var rect = hint.Rect;
        (rect.AnchorMin, rect.AnchorMax, rect.Pivot) = (new(0, 1), new(1, 1), new(0.5f, 1));
        (rect.Anchored, rect.SizeDelta) = (new(0, above), new(2 * above, 0));
        hint.Add(new SizeFitter { Vertical = Fit.Preferred });
        hint.Add(new Image { TakesTouches = false });
        var night = Theme.Colour(ColorName.ViewForegroundColor);
        hint.Add(new Gradient { From = night, Between = [night.WithAlpha(0.75f)], To = night.WithAlpha(0) });
        // Nobody aims by ear: who listens presses these words instead. Fingers go through them to the ground.
        Say("Title", "Memoriva.SetDown.Title").Add(new Button()).Click += () => SetDown(area.Node.Position);
        Say("Body", "Memoriva.SetDown.Text");

        Node Say(string textClass, string term)
        {
            var label = hint.Say(textClass, term);
            (label.Colour, label.Align) = (Colour.White, TextAlign.Centre);
            return label.Node;
        }
    }

    private void BuildGreeting()
    {
        greeting = KerzeCanvas.Card("Greeting", 24);
        greeting.Rect.Pin(0.5f, 1, CardWidth, 0);
        KerzeCanvas.Add(new SizeWatch(LetOutBesideGreeting));
        greeting.Add(new SizeFitter { Vertical = Fit.Preferred });
        greeting.Add(new CanvasAppear());
        var person = greeting.Row("Person", alignment: Alignment.MiddleCentre);
        var frame = person.Sized("Portrait", PortraitSize, PortraitSize);
        portrait = frame.Add(new CoveringPicture(frame.Add(new RawImage { Radii = new(PortraitSize / 2), TakesTouches = false }), focus: 0.5f));
        portraitName = NamePlate.Build(person.Sized("Name", NameSize.X, NameSize.Y), NameSize);
        greetingsText = greeting.Say("Title", "Popup.Greetings.Greetings");
        candlesAmountText = greeting.Say("Body", "Popup.Greetings.CandlesValue");
        greetingsText.Align = candlesAmountText.Align = TextAlign.Centre;
        greetingsText.SaidByItself();
        candlesAmountText.SaidByItself();
    }

    /// <summary>Where the way out has no room beside the card, it has some above it.</summary>
    private void LetOutBesideGreeting()
    {
        const float wayOut = Pieces.RoundButtonSize + Margin;
        bool isBeside = KerzeCanvas.Rect.Width >= CardWidth + 2 * (wayOut + Margin);
        greeting.Rect.Anchored = new(0, -Margin - (isBeside ? 0 : wayOut));
    }

    /// <summary>By their portrait, or else by their name.</summary>
    private void ShowPerson(DataConfig.BasicInfo person)
    {
        portrait.Show(person.portraitTexture.OrNull());
        portrait.Node.Active = person.portraitTexture.Exists();
        portraitName.Name = person.stonename ?? "";
        portraitName.Node.Active = !person.portraitTexture.Exists() && !string.IsNullOrWhiteSpace(person.stonename);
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
