using System.Numerics;

namespace Lumavo.Vedir;

// How the view looks while it is used.
public sealed partial class VedirViewController
{
    private async Task LoadParts()
    {
        captureSound = await Resources.LoadLater<AudioClip>("sounds/shutter", token: Alive);
        countdownSound = await Resources.LoadLater<AudioClip>("sounds/countdown", token: Alive);
        var ring = new Texture((int)Ring, (int)Ring);
        await ring.Paint(canvas =>
        {
            using var line = new SkiaSharp.SKPaint { Color = SkiaSharp.SKColors.White, IsAntialias = true, IsStroke = true, StrokeWidth = RingWidth };
            canvas.DrawCircle(Ring / 2, Ring / 2, (Ring - RingWidth) / 2, line);
        }, Alive);
        recordingProgressIndicator.Sprite = new Sprite(ring);
        if (await Resources.LoadLater<Texture>("signature", token: Alive) is not { } signature) return;
        await signature.MakeMipmaps();
        _mediaCapture._watermarkTexture = signature;
    }

    private void Choose(VedirFilter look)
    {
        look.ActivateFilter();
        MarkChosen(look);
        lookName.SetTerm(look.filterName);
        var sign = lookName.Node.Parent!;
        sign.Active = true;
        nameEnd?.Abort();
        nameEnd = Timers.After(NameSeconds, () => sign.Active = false);
    }

    private void MarkChosen(VedirFilter look)
    {
        foreach (var other in looks) other.Node.Get<ReaderElement>()!.IsChosen = other == look;
    }

    /// <summary>Whoever comes next finds a photo of the place as it is under the ring, and that is what they get.</summary>
    private void BeginAnew()
    {
        modes.ScrollTo((int)VedirMode.Photo, animated: false);
        strip.Rewind();
        MarkChosen(looks[0]);
    }

    /// <summary>The figure grows to twice its size and fades.</summary>
    private void ShowCount(int count)
    {
        var node = countdownText.Node;
        var group = node.Get<CanvasGroup>()!;
        Tweens.Kill(node);
        countdownText.Text = count.ToString(Localisation.Culture);
        // Two figures are wider than a phone; they grow on their way out.
        float room = node.Parent!.Rect.Width - 2 * Margin, size = MathF.Min(1, room / countdownText.Measure(countdownText.Text).X);
        (node.Active, node.LocalScale, group.Alpha) = (true, new(size), 1);
        node.ScaleTo(2 * size, 1).Eased(count == CountdownFrom ? Ease.InOutQuint : Ease.OutQuint);
        group.FadeTo(0, 0.6f).Eased(Ease.OutQuint).After(0.4f);
    }

    /// <summary>The shutter closes; it opens by itself, on whatever is there then.</summary>
    private async Task Blink(CancellationToken closed)
    {
        Tweens.Kill(shutter);
        shutter.FadeTo(1, BlinkSeconds).Eased(Ease.Linear);
        try
        {
            await Clock.Delay(BlinkSeconds, token: closed);
            await Task.Yield();
        }
        finally
        {
            Tweens.Kill(shutter);
            shutter.FadeTo(0, 2 * BlinkSeconds).Eased(Ease.OutQuad);
        }
    }

    /// <summary>While somebody runs into the picture, nothing else is of interest.</summary>
    private void ShowControls(bool show) => idleControls.Node.Active = captureButton.Active = show;

    private void ShowFilming(bool isFilming)
    {
        idleControls.Node.Active = !isFilming;
        stopSign.Active = filmTime.Active = isFilming;
        recordingProgressIndicator.Fill = 0;
        captureButton.Get<Border>()!.Colour = Theme.Colour(Light).WithAlpha(isFilming ? 0.4f : 1);
        if (isFilming) ShowFilmTime(0);
    }

    private void ShowFilmTime(double seconds)
    {
        recordingProgressIndicator.Fill = (float)Math.Clamp(seconds / LongestFilm, 0, 1);
        if ((int)seconds == filmSecond) return;
        filmSecond = (int)seconds;
        videoLabel.Text = FormattableString.Invariant($"{filmSecond / 60:00}:{filmSecond % 60:00}");
    }

    private int filmSecond = -1;

    /// <summary>What became of the capture that is shown, and what can still be done.</summary>
    private void ShowSharing()
    {
        if (shown is not { } capture) return;
        bool isLate = capture.WasHeldUp || Settings.automaticallyUploadMixiesAndOfferQRCode;
        var (hasServer, letsPhonesIn) = (CaptureUpload.HasServer, CaptureUpload.LetsPhonesIn);
        string state = capture.WasCodeShown ? "Code" : capture.IsSending ? "Sending" : hasServer && !letsPhonesIn ? "Closed" : isLate && capture.IsInAlbum ? "Later" : "";
        codeCard.Active = capture.WasCodeShown || capture.IsSending;
        codeWaits.Active = capture.IsSending;
        shareButton.Active = hasServer && letsPhonesIn && !capture.WasCodeShown && !capture.IsSending && capture.File is not null;
        sideTitle.SetTerm(state == "" ? "" : $"VedirUI.{state}.Title");
        sideText.SetTerm(state == "" ? "" : $"VedirUI.{state}");
        side.Active = state != "" || shareButton.Active;
        Arrange();
    }

    private void ShowCode(Texture? code)
    {
        var old = qrCodeImage.Texture;
        qrCodeImage.Texture = code;
        qrCodeImage.Node.Active = code is not null;
        old?.Destroy();
    }

    /// <summary>A line over the picture, or, where none is shown, at the foot of the screen.</summary>
    private void Tell(string term, string icon)
    {
        if (!galleryGroup.isVisible)
        {
            Global.infoOverlay.ShowTerm(term, timeout: NoticeSeconds);
            return;
        }
        noticeText.SetTerm(term);
        noticeIcon.Name = icon;
        notice.Active = true;
        noticeEnd?.Abort();
        noticeEnd = Timers.After(NoticeSeconds, () => notice.Active = false);
    }

    /// <summary>For what follows something that moves.</summary>
    private sealed class EachFrame(Action follow) : Component, IUiComponent
    {
        protected override void OnLateUpdate() => follow();
    }
}
