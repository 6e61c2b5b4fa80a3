/*
 * Builds a hidden card with a row for each sound, from top to bottom, every row with a title and a
 * player from PlayerLine. The sources are gathered in OneVoice, which looks at them with each
 * picture and pauses the earlier voice.
 */
namespace Lumavo.General;

/// <summary>What there is to hear about a person: each with its title and a player, one voice at a time.</summary>
internal static class SoundCard
{
    private const float Width = 1.7f, RowHeight = 0.5f, Margin = 0.14f;

    public static Node Build(Node under, IReadOnlyList<(string Title, AudioClip Clip)> sounds, Action close)
    {
        float height = sounds.Count * RowHeight + 2 * Margin;
        var root = Paper.OpenedCard(under, "Sounds", Width, height, close, out var card);
        var voices = card.Add(new OneVoice());
        for (int i = 0; i < sounds.Count; i++)
        {
            // Counted from the card's middle: two sounds make a height of 1.28 and put the rows at
            // 0.25 and -0.25.
            var row = card.Field(sounds[i].Title, Width - 2 * Margin, RowHeight, 0, height / 2 - Margin - (i + 0.5f) * RowHeight);
            row.Field("Title", Width - 2 * Margin - 0.1f, 0.12f, -0.05f, 0.15f).Letters("Title", "ViewForegroundColor").Text = sounds[i].Title;
            var source = row.Player(Width - 2 * Margin, -0.07f);
            source.Clip = sounds[i].Clip;
            voices.Sources.Add(source);
        }
        return root;
    }

    /// <summary>Whoever begins to speak holds the others.</summary>
    private sealed class OneVoice : Component
    {
        public readonly List<AudioSource> Sources = [];

        private AudioSource? speaking;

        protected override void OnUpdate()
        {
            foreach (var source in Sources)
            {
                // The voice already known is passed over, so only a newcomer gets further. If two
                // start at once, the later one in the list goes on.
                if (!source.IsPlaying || source == speaking) continue;
                if (speaking is { IsPlaying: true }) speaking.Pause();
                speaking = source;
            }
        }
    }
}
