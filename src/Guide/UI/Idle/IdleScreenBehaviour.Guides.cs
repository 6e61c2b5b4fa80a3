using System.Globalization;

namespace Lumavo.UI;

// Where several guides set out at once, a guest says who theirs is.
public sealed partial class IdleScreenBehaviour
{
    private const int InRow = 4;
    private const float NumberWidth = 216;

    private readonly List<Node> rows = [];
    private int[] offered = [];

    public required RichLabel Title { private get; init; }

    public required RichLabel Text { private get; init; }

    /// <summary>No numbers take the question away.</summary>
    public void OfferGuides(int[] numbers, Action<int> choose)
    {
        if (numbers.SequenceEqual(offered)) return;
        offered = numbers;
        Title.SetTerm(numbers.Length > 0 ? "Idle.WhichGuide.Title" : "Idle.Title");
        Text.SetTerm(numbers.Length > 0 ? "Idle.WhichGuide.Text" : "Idle.Text");
        rows.ForEach(row => row.Destroy());
        rows.Clear();
        foreach (int[] some in numbers.Chunk(InRow))
        {
            var row = Text.Node.Parent!.Row("Numbers");
            row.SiblingIndex = Text.Node.SiblingIndex + 1 + rows.Count;
            rows.Add(row);
            foreach (int number in some)
                row.SecondaryButton(number.ToString(CultureInfo.InvariantCulture), () => choose(number)).Node.Get<LayoutElement>()!.PreferredWidth = NumberWidth;
        }
    }
}
