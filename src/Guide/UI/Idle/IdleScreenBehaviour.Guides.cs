using System.Globalization;

namespace Lumavo.UI;

// What a guest may choose while resting: the guide, where several set out at once, and the camera, if it stayed shut so far.
public sealed partial class IdleScreenBehaviour
{
    /// <summary>So many stand side by side in large letters, too.</summary>
    private const int InRow = 3;

    private const float NumberWidth = 216;

    private readonly List<Node> rows = [];
    private int[] offered = [];
    private int? chosen;
    private bool isAsked;

    public required RichLabel Title { private get; init; }

    public required RichLabel Text { private get; init; }

    public required Node CameraButton { private get; init; }

    /// <summary>One number or none takes the choice away.</summary>
    /// <param name="current">The guide whom this guest follows now; it is marked.</param>
    /// <param name="asks">Nobody has said yet which guide is the right one.</param>
    public void OfferGuides(int[] numbers, int? current, bool asks, Action<int> choose)
    {
        if (numbers.SequenceEqual(offered) && (chosen, isAsked) == (current, asks)) return;
        (offered, chosen, isAsked) = (numbers, current, asks);
        rows.ForEach(row => row.Destroy());
        rows.Clear();
        foreach (int[] some in numbers.Chunk(InRow))
        {
            var row = Text.Node.Parent!.Row("Numbers");
            row.SiblingIndex = Text.Node.SiblingIndex + 1 + rows.Count;
            rows.Add(row);
            foreach (int number in some) AddNumber(row, number, choose);
        }
        ShowWords();
    }

    public void OfferCamera(bool isOffered)
    {
        CameraButton.Active = isOffered;
        ShowWords();
    }

    private void AddNumber(Node row, int number, Action<int> choose)
    {
        var button = row.SecondaryButton(number.ToString(CultureInfo.InvariantCulture), () => choose(number));
        button.Node.Get<LayoutElement>()!.MinimumWidth = NumberWidth;
        button.Node.Find<RichLabel>()!.Wraps = false;
        if (number != chosen) return;
        button.Node.Get<RoundedImage>()!.Colour = Theme.Colour("WayColor");
        button.Node.Find<RichLabel>()!.Colour = Colour.White;
    }

    /// <summary>A question comes first, then what is out of the ordinary.</summary>
    private void ShowWords()
    {
        bool hasChoice = offered.Length > 0;
        var (title, text) = hasChoice && isAsked ? ("Idle.WhichGuide.Title", "Idle.WhichGuide.Text")
            : CameraButton.Active ? ("Idle.NoCamera.Title", "Idle.NoCamera.Text")
            : ("Idle.Title", hasChoice ? "Idle.OtherGuide.Text" : "Idle.Text");
        Title.SetTerm(title);
        Text.SetTerm(text);
    }
}
