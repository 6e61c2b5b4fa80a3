/*
 * Lets one button carry a list of faces, each with a sprite, a text term and an event. A click
 * reaches Press, which wakes an inactive button, steps to the next face or shows the same one
 * again; SetButtonFace, SetNextButtonFace and SetActive make the same changes from code. Their
 * news goes through Tell, the one place that raises a face's event. currentFace and isButtonActive
 * carry the state between calls. MultiButtonGroup listens to the same clicks and switches the
 * other members off.
 */
namespace Lumavo.UI.Widgets;

/// <summary>One of the faces of a button; hears true when it comes and false when it goes.</summary>
public sealed class ButtonInfo
{
    [Setting] public Sprite? image;
    [Setting] public string buttonText = "";
    [Setting] public Wired<bool> buttonOnClick = new();

    public ButtonInfo() { }

    public ButtonInfo(Sprite? image, string buttonText, Action<bool>? heard = null)
    {
        (this.image, this.buttonText) = (image, buttonText);
        if (heard is not null) buttonOnClick += heard;
    }
}

/// <summary>A button that shows one of several faces and goes on to the next with each press.</summary>
[Content("MultiButton")]
public sealed class MultiButton : Component, IUiComponent
{
    private Button? button;
    private Image? image;
    private bool isButtonActive;

    /// <summary>None takes the first label below the node.</summary>
    [Setting] public TextGraphic? buttonText;

    [Setting] public List<ButtonInfo> buttonFaces = [];
    [Setting] public Colour activeColor = Colour.White, inactiveColor = new(0.5f, 0.5f, 0.5f);
    [Setting] public bool startActive, deactivateAfterLastFace;
    [Setting] public bool cycleFacesOnClick = true;

    /// <summary>Off: faces hear only of presses, not of changes made by code.</summary>
    [Setting] public bool callButtonActionOnChangeFromCode = true;

    public Button Button => button ??= Node.GetOrAdd<Button>();

    public int currentFace { get; private set; }

    protected override void OnCreated()
    {
        image = Node.Get<Image>();
        buttonText ??= Node.Find<TextGraphic>(includeInactive: true);
        isButtonActive = startActive;
    }

    protected override void OnEnabled()
    {
        if (startActive) SetButtonFace(0);
    }

    protected override void OnStarted() => Button.Click += Press;

    [Operation]
    public void SetButtonFace(int index)
    {
        // An index past the end changes nothing, and so does 0 while the list is empty.
        if (index >= buttonFaces.Count) return;
        currentFace = index;
        if (image is not null) image.Sprite = buttonFaces[index].image;
        buttonText?.SetTerm(buttonFaces[index].buttonText);
        Tell(index, true);
    }

    public void UnsetButtonFace(int index) => Tell(index, false);

    [Operation]
    public void SetNextButtonFace()
    {
        if (buttonFaces.Count == 0) return;
        UnsetButtonFace(currentFace);
        bool isLast = currentFace == buttonFaces.Count - 1;
        // Wraps round: with three faces, 2 goes on to (2 + 1) % 3 = 0.
        int next = (currentFace + 1) % buttonFaces.Count;
        if (!isLast || !deactivateAfterLastFace)
        {
            SetButtonFace(next);
            return;
        }
        SetActive(false);
        // Moved on only after SetActive(false), which sends its false to currentFace; done
        // earlier, the first face would hear it instead of the last. The next press then wakes the
        // button on this face.
        currentFace = next;
    }

    [Operation]
    public void SetActive(bool active)
    {
        isButtonActive = active;
        if (image is not null) image.Colour = active ? activeColor : inactiveColor;
        if (buttonText is not null) buttonText.Colour = active ? activeColor : inactiveColor;
        if (active) SetButtonFace(currentFace);
        else UnsetButtonFace(currentFace);
    }

    public void SetInteractable(bool interactable, bool setActive)
    {
        if (setActive) SetActive(interactable);
        Button.Interactable = interactable;
    }

    [Operation]
    public void Reset()
    {
        UnsetButtonFace(currentFace);
        SetButtonFace(0);
        // A button that starts inactive passes through face 0 on its way to rest: that face hears
        // true, then false, and its picture and text stay, in the inactive colour.
        if (!startActive) SetActive(false);
    }

    private void Press()
    {
        // Tell reads this setting, so it is on for the length of a press and faces hear of it even
        // where changes from code are silent. The old value comes back at the end.
        bool before = callButtonActionOnChangeFromCode;
        callButtonActionOnChangeFromCode = true;
        // The press that wakes a button shows currentFace and doesn't step on.
        if (!isButtonActive) SetActive(true);
        else if (cycleFacesOnClick) SetNextButtonFace();
        else SetButtonFace(currentFace);
        callButtonActionOnChangeFromCode = before;
    }

    private void Tell(int index, bool isShown)
    {
        // The bound matters for a button without faces, where SetActive still asks for face 0.
        if (callButtonActionOnChangeFromCode && index < buttonFaces.Count) buttonFaces[index].buttonOnClick.Raise(isShown);
    }
}

/// <summary>Of these buttons only the one pressed last is active.</summary>
[Content("MultiButtonGroup")]
public sealed class MultiButtonGroup : Component
{
    [Setting] public List<MultiButton> buttonGroup = [];

    protected override void OnStarted()
    {
        foreach (var member in buttonGroup)
            member.Button.Click += () =>
            {
                // The others change from code, so their faces hear false only if their own
                // callButtonActionOnChangeFromCode is on.
                foreach (var other in buttonGroup)
                    if (other != member) other.SetActive(false);
            };
    }
}
