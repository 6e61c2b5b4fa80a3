namespace Lumavo.UI;

/// <summary>Fills its rectangle with a silent film that begins again and again; until it runs, and without one, with the edition's picture.</summary>
public sealed class Film(string clipTerm) : Component, IUiComponent
{
    private const float FadeSeconds = 0.6f;

    /// <summary>The lighthouse of the edition's picture.</summary>
    private const float Focus = 0.66f;

    private VideoPlayer? player;
    private RawImage moving = null!;
    private AspectFitter shape = null!;

    /// <summary>The term's text is the film's path among the edition's files.</summary>
    public static Film Fill(Node under, string clipTerm)
    {
        var node = under.Child("Film");
        node.Rect.Fill();
        node.Add(new Mask());
        Still(node);
        var picture = node.Child("Picture");
        var shape = picture.Add(new AspectFitter { Mode = AspectMode.EnvelopeParent });
        var moving = picture.Add(new RawImage { TakesTouches = false, Colour = Colour.White.WithAlpha(0) });
        return node.Add(new Film(clipTerm) { moving = moving, shape = shape });
    }

    /// <summary>Only the edition's picture.</summary>
    public static void Still(Node under) => under.Cover(Resources.LoadLater<Texture>("splash"), focus: Focus);

    protected override void OnEnabled()
    {
        string path = Localisation.Translate(clipTerm);
        if (path.Length == 0 || Resources.Load<VideoClip>(path) is not { } clip) return;
        if (player is null)
        {
            player = Node.Add(new VideoPlayer { Loops = true, Sound = VideoSound.None, TellsFrames = true });
            player.FrameReady += ShowFirst;
        }
        player.Url = clip.Path;
        player.Play();
    }

    private void ShowFirst(VideoPlayer player, long frame)
    {
        player.TellsFrames = false;
        moving.Texture = player.Texture;
        shape.Ratio = (float)player.Width / player.Height;
        moving.FadeTo(1, FadeSeconds);
    }
}
