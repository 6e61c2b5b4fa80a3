using Lumavo.General;
using Lumavo.Users;

namespace Lumavo.Desktop.Script;

/// <summary>What the guide itself would say about where it stands.</summary>
internal static class GuideStates
{
    public static void AddTo(ScriptPlayer player)
    {
        player.AddState("ui", () => AppStatus.Instance?.appUIState.ToString());
        player.AddState("ar", () => AppStatus.Instance?.arState.ToString());
        player.AddState("persona", () => UserManager.CurrentPersona.GetType().Name);
    }
}
