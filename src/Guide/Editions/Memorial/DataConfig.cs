namespace Lumavo.General;

/// <summary>All that is known of the stone that is being visited, as its host has told it.</summary>
public sealed class DataConfig : Component
{
    /// <summary>The latest; none before a stone is visited.</summary>
    public static DataConfig? main { get; private set; }

    // A list that the stone doesn't have stays unset, which readers take for an empty one.
    public List<BasaleInfo>? arrayBasaleInfo;
    public List<SwipeStory>? arraySwipeStory;
    public List<BildGallery>? arrayBildGallery;
    public readonly BasicInfo basicInfo = new();
    public readonly ContentTitles contenttitles = new();
    public readonly AudioStory AS = new();
    public readonly TextVorlesen mytextVorlesenAudio = new();
    public readonly FassadeImage myfassadeImage = new();
    public readonly GlobalVariables myglobalvariables = new();

    private readonly List<EngineObject> media = [];

    /// <summary>Pictures and sounds end with the record.</summary>
    internal T? Own<T>(T? medium) where T : EngineObject
    {
        if (IsDestroyed) medium?.Destroy();
        else if (medium is not null) media.Add(medium);
        return medium;
    }

    protected override void OnCreated() => main = this;

    protected override void OnDestroyed()
    {
        foreach (var medium in media) medium.Destroy();
        if (main == this) main = null;
    }

    /// <summary>A picture with its caption.</summary>
    public sealed class BasaleInfo
    {
        public Texture? basaleImage;
        public string? basaletext;
    }

    public sealed class BasicInfo
    {
        public string? stonename;
        public Texture? portraitTexture;
    }

    public sealed class ContentTitles
    {
        public string? audiostoryTitle, swipestoryTitle, textVorlesenTitle;
    }

    /// <summary>A page of the story: a picture and the voice that tells of it.</summary>
    public sealed class SwipeStory
    {
        public Texture? swipestoryImage;
        public AudioClip? swipestoryAudio;
    }

    public sealed class AudioStory
    {
        public AudioClip? audiostoryAudio;
    }

    public sealed class BildGallery
    {
        public Texture? bildGalleryImage;
        public string? descriptionText;
    }

    public sealed class TextVorlesen
    {
        public AudioClip? textVorlesenAudio;
    }

    /// <summary>The old façade, where it stands, and the anchor that leads there.</summary>
    public sealed class FassadeImage
    {
        public Texture? fassadeImage;

        /// <summary>x, y, z.</summary>
        public float[]? position, scale;

        /// <summary>A quaternion: x, y, z, w.</summary>
        public float[]? rotation;

        /// <summary>Unset when the stone doesn't speak of one; empty when it has none.</summary>
        public string? spatialanchorid;
    }

    public sealed class GlobalVariables
    {
        /// <summary>"de" or "en".</summary>
        public string? language;

        public int candlecounter, stoneID;

        /// <summary>Whether this visitor has lit a candle here before.</summary>
        public bool candlestatus;
    }
}
