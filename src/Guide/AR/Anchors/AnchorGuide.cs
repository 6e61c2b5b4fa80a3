namespace Lumavo.AR.CloudAnchors;

/// <summary>Says over the camera's picture what helps to find an anchor or to leave one.</summary>
public sealed class AnchorGuide : AbstractViewController
{
    private Node steps = null!;
    private TextGraphic now = null!, more = null!;
    private string said = "";
    private int counted = -1;

    private static CameraView Heading => Global.Instance.cameraViewController.Node.Get<CameraView>()!;

    public static AnchorGuide Build(Node ar)
    {
        var view = ar.Screen("Anchor Canvas", CanvasOrder.Camera).Child("Anchors");
        view.Rect.Fill();
        var title = view.Instructions(1, "", "");
        var foot = title.Node.Parent!;
        // They breathe, but not before the view has come.
        var steps = foot.FindNode(ScanPieces.Steps)!;
        steps.Active = false;
        return view.Add(new AnchorGuide
        {
            steps = steps, now = title, more = foot.Words("Body", ""), disableViewNameLogging = true,
        });
    }

    protected override void Setup()
    {
        base.Setup();
        OnViewWillBecomeInvisible += static () => Heading.SayWhat(null);
    }

    /// <param name="isFinding">A visitor on the way to the content, which is the third step; an author leaves an anchor for its own sake.</param>
    public void Begin(bool isFinding, string term)
    {
        steps.Active = isFinding;
        Heading.SayWhat(isFinding ? null : "CloudAnchors.New");
        Say(term);
        Show();
    }

    /// <summary>The term's own text, and below it the one that ends in "More".</summary>
    public void Say(string term)
    {
        if (said == term) return;
        (said, counted) = (term, -1);
        now.SetTerm(term);
        more.SetTerm(term + ".More");
    }

    /// <summary>With a number that the lower line tells.</summary>
    public void Say(string term, int count)
    {
        Say(term);
        if (counted == count) return;
        counted = count;
        more.SetTerm(Global.Instance.GetTermTranslationOrTerm(term + ".More").Replace("{count}", count.ToString(Localisation.Culture), StringComparison.Ordinal));
    }
}
