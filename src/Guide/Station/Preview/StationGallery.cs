/*
 * Shows the station's thumbnail at once and adds pages for its scenes as their pictures arrive.
 * Build lays out frame, pages and hidden dots and hands them to the component; OnCreated then
 * starts Collect if more than one scene is active. Dots are made only after the last picture, one
 * for each page, and Mark colours them whenever the pager turns.
 */
namespace Lumavo.UI.Panels;

/// <summary>The station's picture, and behind it one of each scene, to leaf through.</summary>
public sealed class StationGallery(StationRecord station, Pager pager, Node pages, Node dots) : Component, IUiComponent
{
    /// <summary>More dots than that would run over the picture's edges, and tell nothing.</summary>
    private const int DotSize = 18, MostDots = 24;
    /// <summary>
    /// Opacity of the dots for pages not in view.
    /// </summary>
    private const float DotLeast = 0.5f;

    public static Node Build(Node under, StationRecord station, float height)
    {
        var frame = under.Sized("Pictures", float.NaN, height);
        frame.Add(new RoundedImage { Colour = Theme.Colour("QuietFillColor"), Radii = new(Pieces.PictureRadius) });
        frame.Add(new Mask { Radii = new(Pieces.PictureRadius) });
        var pages = frame.Child("Pages");
        pages.Rect.Fill();
        pages.Child("Station").Rect.Fill();
        // The station's own page is the first child, so scene pages start at index 1.
        pages.Children[0].Cover(station.GetThumbnail());
        var dots = frame.Row("Dots", DotSize, new Padding(DotSize));
        dots.Rect.Pin(0.5f, 0, 0, 0, 0, DotSize);
        dots.Add(new SizeFitter { Horizontal = Fit.Preferred, Vertical = Fit.Preferred });
        dots.Add(new RoundedImage { Colour = Theme.Colour(ColorName.ViewForegroundColor).WithAlpha(0.4f), Radii = new(2 * DotSize), TakesTouches = false });
        dots.Active = false;
        frame.Add(new StationGallery(station, frame.Add(new Pager { Content = pages.Rect }), pages, dots));
        return frame;
    }

    protected override void OnCreated()
    {
        pager.PageChanged += Mark;
        var scenes = station.scenes.FindAll(scene => scene.active);
        if (scenes.Count > 1) Collect(scenes).Forget();
    }

    /// <summary>Scenes without a picture to show have no page.</summary>
    private async Task Collect(List<SceneRecord> scenes)
    {
        foreach (var scene in scenes)
        {
            var images = Global.Instance.imageManager;
            var picture = (await images.GetFirstThumbnailForScene(scene, excludeTriggerWarning: true)).texture;
            // Without a thumbnail free of trigger warnings, the scene's first object stands in,
            // blurred.
            if (picture is null && scene.objects.FirstOrDefault() is { } first) picture = await images.GetBlurredImageForObject(first);
            // The gallery may have been destroyed while a picture was loading; its nodes must not
            // be touched then.
            if (!this.Exists()) return;
            if (picture is null) continue;
            var page = pages.Child(scene.sceneID);
            page.Rect.Fill();
            page.Cover(Task.FromResult<Texture?>(picture));
        }
        pager.Refresh();
        foreach (var _ in pages.Children)
            dots.Sized("Dot", DotSize, DotSize).Add(new RoundedImage { Radii = new(DotSize / 2f), TakesTouches = false });
        // A single page needs no dots. With 25 pages they stay hidden, though the pages can still
        // be leafed through.
        dots.Active = pages.Children.Count is > 1 and <= MostDots;
        Mark(pager.Index);
    }

    /// <summary>
    /// Does nothing before Collect has made the dots, so turning a page early does no harm.
    /// </summary>
    private void Mark(int index)
    {
        for (int i = 0; i < dots.Children.Count; i++) dots.Children[i].Get<RoundedImage>()!.Colour = Colour.White.WithAlpha(i == index ? 1 : DotLeast);
    }
}
