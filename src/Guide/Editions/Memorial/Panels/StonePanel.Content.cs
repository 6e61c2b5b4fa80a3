/*
 * Fills a panel from a stone's data and switches it on only if there was something to show. The
 * public Fill chooses by the kind of panel: three kinds go to the private Fill, which builds a
 * carousel, and the last to FillWithSounds, which builds a SoundCard. Both write title and line,
 * keep what opens in content and set IsFilled at the end. The front of a carousel panel gets a
 * picture, an engraved name or a large icon, in that order of choice.
 */
using System.Numerics;

namespace Lumavo.General;

// What each kind of panel has to tell.
public sealed partial class StonePanel
{
    /// <summary>A panel about which nothing is known stays away.</summary>
    public async Task Fill(DataConfig stone)
    {
        switch (gaze.my_Paneltype)
        {
            case GazeBehaviour.PanelType.Basale:
                await Fill(MediaCarouselPanel.PanelType.Basale, stone.basicInfo.stonename, "Memoriva.Life", stone.basicInfo.portraitTexture, stone.arrayBasaleInfo?.Select(picture => picture.basaleImage));
                break;
            case GazeBehaviour.PanelType.Swipe:
                await Fill(MediaCarouselPanel.PanelType.Swipe, Named(stone.contenttitles.swipestoryTitle, "Memoriva.Story"), "Memoriva.Pages", null, stone.arraySwipeStory?.Select(page => page.swipestoryImage));
                break;
            case GazeBehaviour.PanelType.Gallery:
                await Fill(MediaCarouselPanel.PanelType.Gallery, Localisation.Translate("Memoriva.Album"), "Memoriva.Pictures", null, stone.arrayBildGallery?.Select(picture => picture.bildGalleryImage));
                break;
            case GazeBehaviour.PanelType.Others:
                FillWithSounds(stone);
                break;
        }
        // The panel may be gone after the await, so it is checked before its node is touched.
        if (IsFilled && this.Exists()) Node.Active = true;
    }

    private static string Named(string? title, string term) => string.IsNullOrWhiteSpace(title) ? Localisation.Translate(term) : title;

    private async Task Fill(MediaCarouselPanel.PanelType kind, string? name, string lineTerm, Texture? portrait, IEnumerable<Texture?>? pictures)
    {
        var all = pictures?.ToList() ?? [];
        bool isPerson = kind == MediaCarouselPanel.PanelType.Basale;
        // A person's name is enough by itself, since a plate can carry it; the other kinds need a
        // picture.
        if (all.Count == 0 && portrait is null && !(isPerson && !string.IsNullOrWhiteSpace(name))) return;
        title.Text = name ?? "";
        if (all.Count > 0)
        {
            // Written before Engrave runs, which reads this text to see how much room the plate
            // has.
            line.Text = Count(lineTerm, all.Count);
            var panel = MediaCarouselPanel.Build(Node, kind, ring.Close);
            content = Stand(panel.Node);
            await panel.Fill();
            // If the panel went away while the carousel was filling, IsFilled stays false and
            // nothing more is touched.
            if (!this.Exists()) return;
            if (all[0].OrNull() is { } opening) first = new(opening);
        }
        // The portrait goes first and gaps fall out: no portrait and the pictures A, null, B give
        // A and B, the cover and the glimpse.
        var seen = all.Where(picture => picture.Exists()).Prepend(portrait).OfType<Texture>().Take(2).ToList();
        if (seen.Count > 0) Cover(seen[0]);
        else if (isPerson) Engrave(title.Text);
        else EnlargeIcon();
        // A look lets one see a little further than the cover; a face stays.
        if (portrait is null && seen.Count > 1) glimpse = new(seen[1]);
        IsFilled = true;
    }

    /// <summary>
    /// Three pictures ask for "Memoriva.Pictures", a single one for "Memoriva.Pictures.One".
    /// </summary>
    private static string Count(string term, int count) => Localisation.Translate(count == 1 ? term + ".One" : term).Replace("{number}", $"{count}", StringComparison.Ordinal);

    private void FillWithSounds(DataConfig stone)
    {
        (string? Title, AudioClip? Clip)[] sounds =
        [
            (Named(stone.contenttitles.audiostoryTitle, "Memoriva.AudioStory"), stone.AS.audiostoryAudio),
            (Named(stone.contenttitles.textVorlesenTitle, "Memoriva.ReadAloud"), stone.mytextVorlesenAudio.textVorlesenAudio),
        ];
        // Missing clips fall out before the count, so the number in the line equals the rows on
        // the card.
        var heard = sounds.Where(sound => sound.Clip.Exists()).ToList();
        if (heard.Count == 0) return;
        title.Text = Localisation.Translate("Memoriva.Listen");
        line.Text = Count("Memoriva.Voices", heard.Count);
        content = Stand(SoundCard.Build(Node, heard!, ring.Close));
        IsFilled = true;
    }

    private static Node Stand(Node card)
    {
        card.LocalPosition = new(0, 0, -ContentBefore);
        card.LocalScale = new(ContentScale);
        return card;
    }

    /// <summary>The name then stands on brass, and nowhere else.</summary>
    private void Engrave(string name)
    {
        title.Text = "";
        const float top = PictureAt + PictureSide / 2;
        // With a line of words the plate ends just above it; without one it reaches as far below
        // the middle as above.
        float foot = line.Text.Length > 0 ? LineAt + 0.05f : -top;
        // NamePlate needs units as large as pixels, so the field is converted before its size is
        // read.
        var field = words.Field("Name", PictureSide, top - foot, 0, (top + foot) / 2).CountInPixels();
        NamePlate.Build(field, field.Rect.Size).Name = name;
    }

    /// <summary>It takes the place of a picture.</summary>
    private void EnlargeIcon()
    {
        var icon = words.Children[0];
        icon.LocalScale = new(LargeIcon / SmallIcon);
        icon.Rect.Anchored = new(0, PictureAt);
    }

    private void Cover(Texture picture)
    {
        // Fill replaces this with the second picture if there is one and no portrait.
        glimpse = new(picture);
        picture.MakeMipmaps().Forget();
        // The uvs depend on the picture's shape, so each cover needs a mesh of its own.
        plate.Mesh = RoundedSheet.Make(new(PictureSide), Corner * 0.7f, picture);
        plate.Material!.MainTexture = picture;
    }
}
