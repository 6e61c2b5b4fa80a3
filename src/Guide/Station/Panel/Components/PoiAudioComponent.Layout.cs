/*
 * Lays out the player and decides which of its controls can be used. Build makes the node tree and
 * fills the player's fields before the player joins it; LetSteer then switches the controls
 * whenever the voice, the host or the group changes. ReadAlong scrolls the surrounding sheet past
 * the player.
 */
namespace Lumavo.UI.Panels.POIPanel.Components;

public sealed partial class PoiAudioComponent
{
    private const float WaveHeight = 150, PlaySize = 168, StepSize = 126;

    private CanvasGroup group = null!;
    private WaveformVisualizer waveform = null!;
    private TextGraphic passed = null!, remaining = null!;
    private PlaybackSpeed speed = null!;
    /// <summary>
    /// Only what moves within the voice; the speed button is hidden instead of disabled.
    /// </summary>
    private Control[] needVoice = [];

    public static PoiAudioComponent Build(Node under, string audioPath)
    {
        var node = under.Column("Player", 18);
        // Starts invisible; Appear fades the group in once the voice is loaded or the wait is
        // over.
        var player = new PoiAudioComponent { audioPath = audioPath, group = node.Add(new CanvasGroup { Alpha = 0 }) };
        player.waveform = WaveformVisualizer.Build(node, WaveHeight);

        var times = node.Row("Times", 0);
        player.passed = times.Say("Caption", "0:00").TellsLength();
        times.Child("Gap").Add(new LayoutElement { FlexibleWidth = 1 });
        player.remaining = times.Say("Caption", "").TellsLength();

        var controls = node.Row("Controls", 48, alignment: Alignment.MiddleCentre);
        // Gaps shrink with the square of the letters' scale, leaving the room to the buttons: at
        // scale 2 they are 12 instead of 48.
        controls.Add(new LetterWatch(scale => controls.Get<HorizontalLayout>()!.Spacing = 48 / (scale * scale)));
        player.speed = PlaybackSpeed.Build(controls, player);
        var ink = Theme.Colour(ColorName.ViewForegroundColor);
        var back = controls.Round("rotate-ccw", StepSize, "SurfaceColor", ink, player.OnBackwardsButton);
        VoiceButton.Build(controls, "Button.PlayVoice", PlaySize);
        var forward = controls.Round("rotate-cw", StepSize, "SurfaceColor", ink, player.OnForwardButton);
        (back.Name, forward.Name) = ("Button.Back10", "Button.Forward10");
        player.needVoice = [player.waveform.Slider, back.Get<Button>()!, forward.Get<Button>()!];
        // Without a sheet above there is nothing to scroll, so the button is left out.
        if (under.Above<PoiPanelLayoutController>() is not null) controls.Pill("Panel.Text", player.ReadAlong);
        node.Line();
        // Comes last, for the player's OnCreated already uses the waveform and its later steps use
        // the labels and the speed button.
        return node.Add(player);
    }

    /// <summary>
    /// Those who follow a host have nothing to press, and nobody has without a voice. Guests hear it as it was spoken, and so
    /// does their guide.
    /// </summary>
    private void LetSteer()
    {
        foreach (var control in needVoice) control.Interactable = hasVoice && !GroupRole.IsFollower;
        // Remembered so that OnNetworkUpdate can notice when the group begins or ends and call
        // this again.
        hasGuests = GroupRole.IsInGuidedGroup;
        // Back to the first speed before the button goes, as nobody could change it afterwards.
        if (hasGuests) speed.Reset();
        speed.Node.Active = !GroupRole.IsFollower && !hasGuests;
    }

    /// <summary>Brings the story to the top of the sheet.</summary>
    private void ReadAlong()
    {
        if (Node.Above<PoiPanelLayoutController>() is not { } sheet) return;
        // Starts 36 below the player's height and is as tall as the visible list: a player of 450
        // gives a top of 486.
        float top = Node.Rect.Height + 36;
        sheet.scrollRect.Reveal(new(0, top, 1, sheet.scrollRect.Node.Rect.Height));
    }
}
