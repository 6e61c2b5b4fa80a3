using Lumavo.UI.IconRepository;

namespace Lumavo.UI.Widgets;

/// <summary>The parts of one prompt on screen. Parts without content take no room.</summary>
public sealed class PromptWindow
{
    public const int MostCharacters = 500;

    public required Node Root { get; init; }
    public required TextGraphic Title { get; init; }
    public required TextGraphic Message { get; init; }
    public required IconImage Icon { get; init; }

    /// <summary>What goes with the icon when there is none; the icon itself unless it stands in something.</summary>
    public Node IconPlace { get => field ?? Icon.Node; init; }
    public required Node Buttons { get; init; }

    /// <summary>Keeps touches from what lies behind.</summary>
    public Node? Mask { get; init; }

    public TextField? Input { get; init; }
    public Dropdown? Choice { get; init; }
    public DatePicker? Date { get; init; }

    /// <summary>One label for each short point below the message.</summary>
    public IReadOnlyList<TextGraphic> Bullets { get; init; } = [];

    /// <summary>Makes a button for the given place, the first being the most likely answer.</summary>
    public required Func<Node, int, string, Button> MakeButton { get; init; }

    public void Fill(string title, string message, Icon icon, PromptButton[] buttons, Action answered)
    {
        Clear();
        Say(Title, title);
        Say(Message, message);
        Icon.Name = Icons.NameOf(icon);
        IconPlace.Active = icon != IconRepository.Icon.None;
        for (int i = 0; i < buttons.Length; i++) Add(buttons[i], i, answered);
        Buttons.Active = buttons.Length > 0;
        if (Mask is not null) Mask.Active = true;
        Root.Active = true;
    }

    /// <summary>Empty points leave their place hidden; points without a place are left out.</summary>
    public void List(IReadOnlyList<string> points)
    {
        foreach (var (label, point) in Bullets.Zip(points))
        {
            Say(label, point);
            label.Node.Parent!.Active = label.Node.Active;
        }
    }

    public void Clear()
    {
        foreach (var old in Buttons.Children.ToArray()) old.DestroyNow();
        foreach (var part in (Component?[])[Input, Choice, Date])
            if (part is not null) part.Node.Active = false;
        foreach (var label in Bullets) label.Node.Parent!.Active = false;
        if (Mask is not null) Mask.Active = false;
        Root.Active = false;
    }

    private void Add(PromptButton description, int place, Action answered)
    {
        var button = MakeButton(Buttons, place, description.buttonText);
        if (description.onClickCallback is { } click) button.Click += click;
        if (description.inputFieldCallback is { } entered && Input is { } input)
        {
            input.Node.Active = true;
            input.SetQuietly(description.existingText);
            button.Click += () => entered(input.Text);
        }
        if (description.dropdownCallback is { } chosen && Choice is { } choice)
        {
            choice.Node.Active = true;
            choice.Options.Clear();
            choice.Options.AddRange(description.optionData);
            choice.SetQuietly(0);
            button.Click += () => chosen(choice.Value);
        }
        if (description.dateCallback is { } dated && Date is { } date)
        {
            date.Node.Active = true;
            button.Click += () =>
            {
                if (!date.TryGet(out var day))
                {
                    date.PointOutMistake();
                    return;
                }
                dated(day);
                answered();
            };
            return;
        }
        button.Click += answered;
    }

    private static void Say(TextGraphic label, string termOrText)
    {
        label.Node.Active = !string.IsNullOrEmpty(termOrText);
        label.SetTerm(termOrText);
        label.VisibleCharacters = MostCharacters;
    }
}
