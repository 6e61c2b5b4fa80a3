/// <summary>Has the host's word on the language before the first text is seen, each time that it opens these scenes.</summary>
internal sealed class StonesLanguage : Component
{
    protected override void OnStarted() => LocalizeVardu.ChooseStonesLanguage();
}
