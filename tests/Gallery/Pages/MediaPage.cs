/*
 * Shows two looping films and a voice recording. Small components do the work per frame:
 * Projection hands the player's texture to the image on its own node, Progress ties a slider to
 * the film's time, and EachFrame runs a given action. The films are set up at once, while the
 * voice is loaded asynchronously, and its wave bars are added when it has come. The voice's speed
 * buttons and pitch switch meet in the audio source and its mixer group.
 */
using Lumavo.Engine;

namespace Lumavo.Gallery.Pages;

/// <summary>A film with its controls, one with holes, and a voice at several speeds.</summary>
public static class MediaPage
{
    private static readonly float[] Speeds = [0.75f, 1, 1.5f, 2];

    public static void Build(Node page, Look look)
    {
        var isWide = Screen.Width > Screen.Height;
        // Side by side on a wide screen, otherwise one below the other. Decided once, when the
        // page is built. Films are 16:9, so a width of 1320 gives a height of 742.5.
        var (cards, width) = isWide ? (page.Row("Films", 48, Alignment.UpperLeft), 1320) : (page, 850);
        AddFilm(cards.Card(look, "A film"), look, width);
        AddCutout(cards.Card(look, "A film that is opaque where its other half is white"), look, width);
        AddVoice(page.Card(look, "A voice"), look);
    }

    private static void AddFilm(Node card, Look look, float width)
    {
        var field = card.Row("Row").Field("Film", width, width * 9 / 16);
        var player = field.Add(new VideoPlayer { Url = Beside("harbour.mp4"), Loops = true, PlaysAtStart = true });
        field.Add(new RawImage { Radii = new(42) });
        field.Add(new Projection(player));

        var row = card.Row("Controls", 36);
        row.PushButton(look, "Play or pause", look.Way, Colour.White).Click += () =>
        {
            if (player.IsPlaying) player.Pause();
            else player.Play();
        };
        field.Add(new Progress(player, row.Slider(look, 0, width - 516)));
    }

    private static void AddCutout(Node card, Look look, float width)
    {
        var field = card.Row("Row").Field("Cutout", width, width * 9 / 16);
        field.Add(new RoundedImage { Colour = look.Quiet, Radii = new(42) });
        for (var i = 0; i < 9; i++)
            field.Child("Stripe").With(rect => rect.Pin((i + 0.5f) / 9, 0.5f, width / 18, width * 0.42f))
                .Add(new RoundedImage { Colour = look.Way.WithAlpha(0.3f), Radii = new(24), TakesTouches = false });
        var boat = field.Child("Boat").With(rect => rect.Fill());
        boat.Add(new RawImage { Material = new Material("VideoAlphaPacked"), TakesTouches = false });
        // The inner Add returns the player that Projection needs. Projection looks for a RawImage
        // on its own node, so the three components must share the boat node.
        boat.Add(new Projection(boat.Add(new VideoPlayer { Url = Beside("boat.mp4"), Loops = true, PlaysAtStart = true })));
    }

    /// <summary>
    /// Runs up to the first await within Build, so the buttons and the switch stand there while the
    /// clip is still loading.
    /// </summary>
    private static async void AddVoice(Node card, Look look)
    {
        var group = new MixerGroup("Voice");
        var source = card.Add(new AudioSource { Group = group });
        card.Add(new AudioListener());

        var row = card.Row("Speeds", 36);
        foreach (var speed in Speeds)
            row.PushButton(look, $"{speed:0.##} ×", look.Quiet, look.Ink, 270).Click += () =>
            {
                source.Pitch = speed;
                source.Play();
            };
        var keeps = card.Row("Keeps", 36);
        var toggle = keeps.Switch(look, isOn: true);
        keeps.Say("The voice keeps its pitch", Look.Body, look.Ink);
        // The mixer undoes the pitch shift that comes with the speed: at speed 2 it is set to 0.5,
        // so 2 × 0.5 = 1. With the switch off it stays at 1 and the voice rises and falls with the
        // speed. Checked per frame, so either control takes effect without a handler.
        card.Add(new EachFrame(() => group.Set("pitch", toggle.IsOn ? 1 / source.Pitch : 1)));

        try
        {
            // The load is bound to the source's life, and its cancellation ends in the log line
            // below. AddWaves reads the clip from the source, so it has to come after this.
            source.Clip = await AudioClip.Load(Beside("voice.ogg"), source.Alive);
            AddWaves(card, look, source);
        }
        catch (OperationCanceledException) { Log.Info("The page was left before its voice had come."); }
    }

    private static void AddWaves(Node card, Look look, AudioSource source)
    {
        const int count = 90;
        const float height = 210;
        var samples = new float[source.Clip!.Samples * source.Clip.Channels];
        source.Clip.Read(samples, 0);
        var row = card.Row("Waves", 12);
        // The + 1 keeps the chunk size above zero, which Chunk demands, and the bars at 90 or
        // fewer: 96,000 values give chunks of 1067 and 90 bars. ToArray runs the query once;
        // without it the bars would be built anew whenever they were read.
        var bars = samples.Chunk(samples.Length / count + 1).Select(part =>
        {
            var field = row.Field("Wave", 15, height);
            // The loudest value of the part sets the height: a peak of 0.5 gives 105. The floor of
            // 15 equals the width, so silence becomes a round dot.
            var bar = field.Child("Bar").With(rect => rect.Pin(0.5f, 0.5f, 15, Math.Max(15, height * part.Max(MathF.Abs))));
            return bar.Add(new RoundedImage { Radii = new(7.5f), TakesTouches = false });
        }).ToArray();
        row.Add(new EachFrame(() =>
        {
            // Time as a count of bars: halfway through 90 bars this is 45, and bars 0 to 45 are
            // lit. When the source isn't playing, all fall back to the line colour.
            var heard = source.Time / source.Clip.Length * bars.Length;
            for (var i = 0; i < bars.Length; i++) bars[i].Colour = source.IsPlaying && i <= heard ? look.Accent : look.Line;
        }));
    }

    private static string Beside(string file) => Path.Combine(AppContext.BaseDirectory, file);

    /// <summary>Shows what a player plays as soon as there is a picture.</summary>
    private sealed class Projection(VideoPlayer player) : Component
    {
        /// <summary>
        /// Read again at each update, since the player may have no texture yet when the page opens.
        /// </summary>
        protected override void OnUpdate() => Node.Get<RawImage>()!.Texture = player.Texture;
    }

    /// <summary>The slider follows the film until a finger holds it, and sends the film where it is let go.</summary>
    private sealed class Progress(VideoPlayer player, Slider slider) : Component
    {
        /// <summary>
        /// True from the first Changed until Released. Meanwhile OnUpdate leaves the slider alone,
        /// so film and finger don't pull against each other.
        /// </summary>
        private bool isHeld;

        protected override void OnEnabled()
        {
            slider.Changed += Hold;
            slider.Released += Seek;
        }

        /// <summary>
        /// Mirrors OnEnabled, so that switching the component off and on doesn't leave the handlers
        /// attached twice.
        /// </summary>
        protected override void OnDisabled()
        {
            slider.Changed -= Hold;
            slider.Released -= Seek;
        }

        protected override void OnUpdate()
        {
            // The length must be above zero before it can divide. The quiet setter matters: a
            // change that raised Changed would call Hold and stop the slider from following.
            if (!isHeld && player.Length > 0) slider.SetQuietly((float)(player.Time / player.Length));
        }

        private void Hold(float share) => isHeld = true;

        private void Seek(float share)
        {
            isHeld = false;
            // The slider's share becomes a time: 0.25 of an 80-second film is 20 seconds.
            player.Time = share * player.Length;
        }
    }

    private sealed class EachFrame(Action action) : Component
    {
        protected override void OnUpdate() => action();
    }
}
