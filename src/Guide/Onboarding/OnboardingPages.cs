using State = Lumavo.UI.OnboardingController.OnboardingState;

namespace Lumavo.UI.Onboarding;

/// <summary>
/// Which page follows which: a welcome and the language, then for every missing right its reason and the device's question;
/// whoever refuses may open the settings or go on without. At the end the sound is checked.
/// </summary>
public sealed class OnboardingPages(OnboardingEventsHandler hub) : Component
{
    public required OnboardingScreen Welcome { get; init; }
    public required OnboardingScreen Language { get; init; }
    public required OnboardingScreen Evaluation { get; init; }
    public required IReadOnlyDictionary<State, OnboardingScreen> Preparations { get; init; }
    public required OnboardingScreen Prompt { get; init; }
    public required OnboardingScreen Refused { get; init; }
    public required OnboardingScreen Volume { get; init; }
    public required OnboardingScreen Complete { get; init; }
    public required OnboardingScreen Back { get; init; }

    /// <summary>States that need no page any more in this walk, and the one from which it last moved on by itself.</summary>
    private readonly HashSet<State> passed = [];
    private State? movedOnFrom;
    private State current;
    private OnboardingScreen? shown;

    /// <summary>Something was there to be read since the introduction opened.</summary>
    private bool hasTold;

    protected override void OnCreated()
    {
        hub.OnOnboardingStarted += Start;
        hub.OnNextButton += Next;
    }

    public void Begin() => Open(Welcome);

    /// <summary>The introduction was asked for again.</summary>
    public void Reset()
    {
        Forget();
        hub.background.Active = true;
        Begin();
    }

    public void Evaluate()
    {
        if (shown == Refused || IsPreparation) passed.Add(current);
        Open(Evaluation);
    }

    /// <summary>A right that is there already leaves the state as it was; then the walk has to move on by itself.</summary>
    public void ShowState(State state)
    {
        current = state;
        if (!hasTold && state == State.Complete) Begin();
        else if (state == State.Complete || movedOnFrom == state) Open(Volume);
        else if (!passed.Contains(state)) Open(Preparations[state]);
        else
        {
            movedOnFrom = state;
            hub.SkipButtonClicked(skipOnboardingState: true);
        }
    }

    public void ShowRefusal() => Open(Refused);

    public void ShowRestricted() => Open(current == State.Complete ? Volume : Refused);

    public void GoBack()
    {
        Forget();
        Open(Back);
    }

    public void Close()
    {
        Forget();
        Open(null);
        hasTold = false;
    }

    private bool IsPreparation => shown is not null && Preparations.Values.Contains(shown);

    /// <summary>Whoever knows the welcome comes back for what is missing, or sees it again when nothing is.</summary>
    private void Start()
    {
        if (shown is not null) return;
        if (Preferences.GetInt(PermissionOnboarding.WelcomeSeenKey) == 0) Begin();
        else Evaluate();
    }

    private void Next()
    {
        if (shown == Welcome) Open(Language);
        else if (shown == Language) Evaluate();
        else if (shown == Volume) Open(Complete);
        else if (IsPreparation) Open(Prompt);
    }

    private void Forget()
    {
        passed.Clear();
        movedOnFrom = null;
    }

    private void Open(OnboardingScreen? page)
    {
        var before = shown;
        shown = page;
        hasTold |= page != Evaluation;
        if (before is not null) before.Node.Active = false;
        if (page is not null) page.Node.Active = true;
    }
}
