namespace Lumavo.General;

/// <summary>Opens and closes the developer's windows by key, when the program runs for a developer.</summary>
public sealed class DeveloperKeys(Node log) : Component
{
    public const Key LogKey = Key.F2;

    private const int AboveEverything = 1000;

    public static void Build(Node root, Global global)
    {
        if (!App.IsDevelopment) return;
        var canvas = root.Child("Developer Canvas");
        canvas.Add(new Canvas { SortOrder = AboveEverything });
        global.guideLog = LogLogic.Build(canvas, global.adminLogger!);
        canvas.Add(new DeveloperKeys(global.guideLog));
    }

    protected override void OnUpdate()
    {
        if (Keys.IsPressed(LogKey)) log.Active = !log.Active;
    }
}
