using System.Globalization;
using System.Text.RegularExpressions;

namespace Lumavo.UI.Panels.POIPanel.Components;

/// <summary>The current scene's story. Its links open in the browser.</summary>
public sealed partial class PoiTextComponent(RichLabel text) : PoiComponentBase
{
    public static void Build(Node under, string story)
    {
        var label = under.Say("Body", "", "SecondInkColor");
        label.TakesTouches = true;
        label.LinkClicked += Follow;
        label.Node.Name = "Description";
        label.Node.Add(new PoiTextComponent(label)).Tell(story);
    }

    /// <summary>Some lead to a place on the map.</summary>
    private static void Follow(string address)
    {
        if (Global.webUIMananger?.OpenCoordinates(address) != true) Links.Open(address);
    }

    protected override void Refresh() => Tell(Global.GetTermTranslationOrEmpty(Content.currentScene?.descriptionTerm ?? ""));

    private void Tell(string story)
    {
        text.Styles = Global.settings.theme?.poiPanelStyleSheet;
        text.Text = Link().Replace(story, match => $"<u><color={Theme.Colour("WayColor").ToHex()}>{match.Value}</color></u>");
    }

    [GeneratedRegex("<link.*?</link>", RegexOptions.Singleline)]
    private static partial Regex Link();
}

/// <summary>When and where the scene happened: "14 May 1742 · Customs Quay", or as much of it as is known.</summary>
public sealed partial class PoiHorizontalTextComponent(TextGraphic text) : PoiComponentBase
{
    public static void Build(Node under, string leftAligned, string rightAligned)
    {
        var label = under.OneLine("Caption", "");
        label.Node.Name = "When And Where";
        label.Node.Add(new PoiHorizontalTextComponent(label)).Tell(leftAligned, rightAligned);
    }

    /// <summary>With the month's name, for a day long ago; without the weekday.</summary>
    public static string DateOf(SceneRecord scene)
    {
        if (scene.Day is not { } day) return scene.FormatDatetime();
        string pattern = Weekday().Replace(Localisation.Culture.DateTimeFormat.LongDatePattern, "");
        return day.ToString(pattern.Trim(), Localisation.Culture);
    }

    protected override void Refresh() => Tell(
        Content.currentScene is { } scene ? DateOf(scene) : "", Global.GetTermTranslationOrEmpty(Content.currentScene?.locationTerm ?? ""));

    private void Tell(string left, string right) => text.Text = FactLine.Of(left, right);

    [GeneratedRegex("dddd[,،]? *")]
    private static partial Regex Weekday();
}
