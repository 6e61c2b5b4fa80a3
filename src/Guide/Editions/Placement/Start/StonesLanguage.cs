/// <summary>Has the host's word on the language before the first text is seen, each time that it opens these scenes.</summary>
internal sealed class StonesLanguage(ParseLocalJsons reader) : Component
{
    protected override void OnStarted() => Choose(reader).Forget();

    public static async Task Choose(ParseLocalJsons reader)
    {
        await reader.ParseJsonTempSettings(Path.Combine(Files.DataFolder, "tmp_settings.json"));
        if (reader.Exists()) LocalizeVardu.ChooseStonesLanguage();
    }
}
