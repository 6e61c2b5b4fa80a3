/*
 * Carries the parsed text of a stone's file into one DataConfig: name, lists, titles and decoded
 * media. ParseLocalJsons makes a reader for a file and calls Read for the whole stone, or
 * ReadFacade alone. StoneText answers missing keys with empty values, so the steps follow long
 * paths first and ask afterwards whether anything is there. Media load under the record's Alive
 * token, and a cancellation passes through here up to ParseLocalJsons.
 */
namespace Lumavo.General;

/// <summary>Fills the record of a stone from what the host tells of the person, with pictures and voices, one after the other.</summary>
internal sealed class StoneReader(DataConfig stone)
{
    public async Task Read(StoneText file)
    {
        var person = file["meta"]["person"];
        stone.basicInfo.stonename = $"{person["vorname"].Text} {person["nachname"].Text}";
        if (person["portrait_bild"].Text is { Length: > 0 } portrait) stone.basicInfo.portraitTexture = await LoadImageFromFolder(portrait);

        // The key is nested twice in the file. Where it is missing, the pavement's address reads
        // as empty text and ReadBasics adds no entry for it.
        var address = file["adresse"]["adresse"];
        if (file["basale_info"] is { HasValue: true } basics) await ReadBasics(basics, address["verlegestellenbild"]["url"].Text);
        // Asks for IsPresent, not HasValue, so that a story written as null still reaches the log
        // line in ReadStory and ends there.
        if (file["swipestory"] is { IsPresent: true } story) await ReadStory(story);
        if (file["bilder_gallerie"] is { HasValue: true } gallery) await ReadGallery(gallery);
        await ReadSounds(file["premium_content"], file["audio_story"]);
        await ReadFacade(file);
    }

    /// <summary>The first of its pictures is the one that stands in the street.</summary>
    public async Task ReadFacade(StoneText file)
    {
        if (file["adresse"]["adresse"]["fassaden_bilder"][0]["url"] is { IsPresent: true, IsNoEmptyText: true } facade)
            stone.myfassadeImage.fassadeImage = stone.Own(await StoneMedia.LoadPicture(facade.Text, stone.Alive, StoneMedia.FacadeSide));
    }

    /// <param name="pavement">Where the stone lies: a picture without a caption.</param>
    private async Task ReadBasics(StoneText basics, string pavement)
    {
        // The list hangs on the record before the first download, so entries stay if reading
        // breaks off. A pavement and two pictures make three entries, pavement first; a picture
        // that failed to load keeps its entry, without an image.
        var all = stone.arrayBasaleInfo = [];
        if (pavement.Length > 0) all.Add(new() { basaletext = "", basaleImage = await LoadImageFromFolder(pavement) });
        foreach (var picture in Pictures(basics))
            all.Add(new() { basaletext = picture["beschreibung"].Text, basaleImage = await LoadImageFromFolder(picture["url"].Text) });
    }

    private async Task ReadStory(StoneText story)
    {
        Logger.LogToConsole(story.HasValue ? "value is not empty" : "value is empty");
        if (!story["gallerie_elemente"][0].IsPresent) return;
        var pages = stone.arraySwipeStory = [];
        foreach (var element in story["gallerie_elemente"].Elements)
        {
            // A page is left out when the key of its voice's address is missing or holds an empty
            // text, or when its picture's address is an empty text. Of three elements, the second
            // with "" for its voice, the first and third become pages.
            if (element["audio"]["url"] is not { IsPresent: true, IsNoEmptyText: true } voice || !element["bild"]["url"].IsNoEmptyText) continue;
            pages.Add(new() { swipestoryImage = await LoadImageFromFolder(element["bild"]["url"].Text), swipestoryAudio = await LoadAudioFromFolder(voice.Text) });
            // Set only once a page is in, so a story whose elements were all left out leaves the
            // title as it was.
            stone.contenttitles.swipestoryTitle = story["titel"].Text;
        }
    }

    private async Task ReadGallery(StoneText gallery)
    {
        if (!gallery["gallerie_elemente"][0].IsPresent) return;
        var all = stone.arrayBildGallery = [];
        foreach (var picture in Pictures(gallery))
            all.Add(new() { bildGalleryImage = await LoadImageFromFolder(picture["url"].Text), descriptionText = picture["beschreibung"].Text });
    }

    private async Task ReadSounds(StoneText readAloud, StoneText story)
    {
        if (readAloud.HasValue && readAloud["audio_url"].IsNoEmptyText)
        {
            stone.mytextVorlesenAudio.textVorlesenAudio = await LoadAudioFromFolder(readAloud["audio_url"].Text);
            // The title is set even when the sound could not be loaded and is null.
            stone.contenttitles.textVorlesenTitle = readAloud["titel"].Text;
        }
        if (story.HasValue && story["url"].IsNoEmptyText)
        {
            stone.AS.audiostoryAudio = await LoadAudioFromFolder(story["url"].Text);
            stone.contenttitles.audiostoryTitle = story["titel"].Text;
        }
    }

    private static IEnumerable<StoneText> Pictures(StoneText list) =>
        list["gallerie_elemente"].Elements.Select(element => element["bild"]).Where(picture => picture["url"].IsNoEmptyText);

    private async Task<Texture?> LoadImageFromFolder(string address) => stone.Own(await StoneMedia.LoadPicture(address, stone.Alive));

    private async Task<AudioClip?> LoadAudioFromFolder(string address) => stone.Own(await StoneMedia.LoadSound(address, stone.Alive));
}
