namespace Lumavo.UI;

/// <summary>How the screen reader calls something that has no words of its own, in the language of the moment.</summary>
internal sealed class SpokenName : Component, IUiComponent
{
    /// <summary>Marked, so that copies of the node have their name, too.</summary>
    [Setting] public string Term { get; init; } = "";

    protected override void OnEnabled()
    {
        Localisation.Localised += Translate;
        Translate();
    }

    protected override void OnDisabled() => Localisation.Localised -= Translate;

    private void Translate() => Node.GetOrAdd<ReaderElement>().Text = Localisation.Translate(Term);
}

public static class SpokenNames
{
    /// <summary>Reads the label's figures as minutes and seconds.</summary>
    public static T TellsLength<T>(this T label) where T : TextGraphic
    {
        label.Node.Add(new ReaderElement { TellsLength = true });
        return label;
    }

    /// <summary>The label's words are the name of what stands beside it.</summary>
    public static void Names(this TextGraphic label, Component named) => named.Node.GetOrAdd<ReaderElement>().NamedBy = label;

    /// <param name="shows">What the node stands at, said after its name.</param>
    public static void Called(this Node node, string term, TextGraphic? shows = null)
    {
        node.GetOrAdd<ReaderElement>().Shows = shows;
        node.Add(new SpokenName { Term = term });
    }
}
