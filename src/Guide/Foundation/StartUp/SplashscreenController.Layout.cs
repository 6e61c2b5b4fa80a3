/*
 * Builds the splash in code as two screens, one above the other. The curtain at order 1000 holds
 * the background colour, the picture and its pulsing lamp; the screen at 1001 holds the words and
 * the controller. Build hands the controller the canvas group of the upper screen, so its fades
 * leave the curtain untouched.
 */
using System.Numerics;
using SkiaSharp;

namespace Lumavo.General;

public sealed partial class SplashscreenController
{
    private const float PictureRatio = 1.6f;
    private const float TabletScale = 0.67f;
    private const float Margin = 96;
    private const int AboveAll = 1000;

    /// <summary>The lighthouse's lamp in the picture, from the bottom left.</summary>
    private static readonly Vector2 Lamp = new(0.7f, 0.661f);

    /// <summary>The words go with this scene, the picture behind them only when the next one can be seen.</summary>
    public static void Build(Scene scene, Edition edition)
    {
        var settings = edition.Configuration;
        var ink = settings.theme!.GetColor(ColorName.OnboardingForegroundColor);
        var curtain = Screen(scene, "Curtain", AboveAll);
        curtain.Add(new Image { Colour = settings.theme.GetColor(ColorName.OnboardingBackgroundColor), TakesTouches = false });
        curtain.Add(new OpeningCurtain(curtain.Add(new CanvasGroup { BlocksInput = false })));

        var screen = Screen(scene, "UI", AboveAll + 1);
        var splash = new SplashscreenController
        {
            canvasGroup = screen.Add(new CanvasGroup()),
            background = Picture(curtain),
            timeDelayInSeconds = settings.splashScreenDelay,
        };
        // The name stands from 174 (96 + 78) to 414, just above the motto, which ends at 168. Its
        // letters may shrink from 168 to 56.
        var name = Text(screen, "Name", settings.appName, 168, 700, ink, bottom: Margin + 78, height: 240);
        // Long names have smaller letters on a phone.
        (name.Tracking, name.Place, name.AutomaticSize) = (-4, TextPlace.Bottom, (name.Size / 3, name.Size));
        Text(screen, "Motto", "", 51, 500, ink.WithAlpha(0.82f), bottom: Margin, height: 72).Node.Add(new Localise { Term = "Splash.Motto" });
        screen.Add(splash);
    }

    private static Node Screen(Scene scene, string name, int order)
    {
        var root = scene.Root(name);
        root.Add(new Canvas { SortOrder = order, ScaleFactor = MobileDeviceInfo.GetDeviceType() == MobileDeviceInfo.MobileDeviceType.Tablet ? TabletScale : 1 });
        return root;
    }

    private static RawImage Picture(Node curtain)
    {
        var node = curtain.Child("Picture");
        node.Rect.Pin(0.5f, 0.5f, 100, 100);
        // The picture keeps its ratio and covers the whole screen, so its sides overflow a narrow
        // one: at 1000 by 2000 it measures 3200 by 2000.
        node.Add(new AspectFitter { Mode = AspectMode.EnvelopeParent, Ratio = PictureRatio });
        var texture = Resources.Load<Texture>("splash");
        // On phones OnCreated moves the visible part to X = -0.8, outside the texture, so the
        // picture has to repeat.
        if (texture is not null) texture.Wrap = TextureWrap.Repeat;
        var picture = node.Add(new RawImage { Texture = texture, TakesTouches = false });

        bool isPhone = MobileDeviceInfo.GetDeviceType() == MobileDeviceInfo.MobileDeviceType.Phone;
        var lamp = node.Child("Lamp");
        // The lamp must follow the shifted picture: 0.7 + 0.8 = 1.5, less one full repeat, is 0.5,
        // the middle of the screen. A change to the shift moves both.
        float x = isPhone ? Lamp.X - PictureShiftOnPhones - 1 : Lamp.X;
        lamp.Rect.Anchor(new Vector2(x, Lamp.Y), new Vector2(x, Lamp.Y)).SetSize(new Vector2(760));
        lamp.Add(new Painting { Painter = PaintGlow, TakesTouches = false });
        // Swings between 0.25 and 0.9 without end, 1.4 seconds each way.
        lamp.Add(new CanvasGroup { Alpha = 0.25f }).FadeTo(0.9f, 1.4f).Eased(Ease.InOutSine).Looped(-1, LoopKind.Yoyo);
        return picture;
    }

    private static Label Text(Node screen, string name, string text, float size, int weight, Colour ink, float bottom, float height)
    {
        var node = screen.Child(name);
        // Anchored along the whole bottom edge, so the offsets below are margins and the width
        // follows the screen.
        node.Rect.Anchor(Vector2.Zero, Vector2.UnitX);
        node.Rect.Pivot = Vector2.Zero;
        node.Rect.OffsetMin = new Vector2(Margin, bottom);
        node.Rect.OffsetMax = new Vector2(-Margin, bottom + height);
        return node.Add(new Label { Text = text, Font = "Inter", Size = size, Weight = weight, Colour = ink, Wraps = false });
    }

    private static void PaintGlow(SKCanvas canvas, Vector2 size)
    {
        // The light has faded out at half the width; Clamp carries that transparent colour into
        // the corners, so no square shows.
        using var light = SKShader.CreateRadialGradient(
            new SKPoint(size.X / 2, size.Y / 2), size.X / 2,
            [new SKColor(255, 241, 204, 150), new SKColor(255, 231, 176, 60), new SKColor(255, 224, 160, 0)], [0, 0.3f, 1], SKShaderTileMode.Clamp);
        using var paint = new SKPaint { Shader = light };
        canvas.DrawRect(0, 0, size.X, size.Y, paint);
    }
}
