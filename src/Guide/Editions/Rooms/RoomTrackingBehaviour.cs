using System.Globalization;

namespace Lumavo.General;

/// <summary>The house's floor plan in the world: its rooms as volumes that nobody sees, its signs, and the spots by which it is laid on the house.</summary>
public sealed partial class RoomTrackingBehaviour : Component
{
    /// <summary>Each bears the code of its room and fills it.</summary>
    public List<Renderer> rooms = [];

    public List<Node> signs = [];

    /// <summary>Holds the signs.</summary>
    public Node? signsParent;

    /// <summary>How the term of a sign's title is formed.</summary>
    public string titleFormat = "{0}.{1}";

    protected override void OnCreated() => Localisation.Localised += TranslateSigns;

    protected override void OnDestroyed() => Localisation.Localised -= TranslateSigns;

    public void ToggleSigns(bool active)
    {
        if (signsParent.Exists()) signsParent.Active = active;
    }

    /// <summary>After each change of language, and once at the beginning.</summary>
    internal void TranslateSigns()
    {
        foreach (var sign in signs)
        {
            if (!sign.Exists()) continue;
            string title = Global.Instance.GetTermTranslationOrEmpty(string.Format(CultureInfo.InvariantCulture, titleFormat, sign.Name, MavrenSignageManager.TitleNode));
            if (title.Length == 0) continue;
            foreach (var text in MavrenSignageManager.TitlesOf(sign))
            {
                text.Text = title;
                sign.Get<MavrenSignageBehaviour>()?.Reset();
            }
        }
    }
}
