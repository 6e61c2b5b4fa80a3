namespace Lumavo.UI;

/// <summary>The parts of one prompt on screen. Its node is the window itself; parts that a window lacks are left out.</summary>
public sealed class PromptWindowReferenceHandler : Component, IUiComponent
{
    /// <summary>A short point below the message, with what stands beside it.</summary>
    public readonly record struct BulletPoint(Node _gameObject, TextGraphic _text);

    public required IconRepository.IconRepository iconRepository { get; init; }
    public required TextGraphic titleText { get; init; }
    public TextGraphic? messageText { get; init; }

    /// <summary>Holds the icon and goes with it.</summary>
    public required Node iconObject { get; init; }

    /// <summary>Keeps touches from what lies behind.</summary>
    public Node? blockingMask { get; init; }

    public Node? buttonParent { get; init; }

    /// <summary>The first is the most likely answer.</summary>
    public IReadOnlyList<Button> buttons { get; init; } = [];

    public RichTextField? inputField { get; init; }
    public DatePicker? datePickerField { get; init; }

    /// <summary>Shown and hidden with its parent.</summary>
    public Dropdown? dropdownField { get; init; }

    public Node? imageContainer { get; init; }
    public IReadOnlyList<BulletPoint> bulletPoints { get; init; } = [];

    public Node? singleScreenContainer { get; init; }
    public Node? swipeScreenContainer { get; init; }
    public HelpSwipeController? swipeController { get; init; }
}
