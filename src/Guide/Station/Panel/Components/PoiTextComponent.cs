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
        label.LinkClicked += address => Links.Open(address);
        label.Node.Name = "Description";
        label.Node.Add(new PoiTextComponent(label)).Tell(story);
    }

    protected override void Refresh() => Tell(Global.GetTermTranslationOrEmpty(Content.currentScene?.descriptionTerm ?? ""));

    private void Tell(string story)
    {
        text.Styles = Global.settings?.theme?.poiPanelStyleSheet;
        text.Text = Link().Replace(story, match => $"<u><color={Theme.Colour("WayColor").ToHex()}>{match.Value}</color></u>");
    }

    [GeneratedRegex("<link.*?</link>", RegexOptions.Singleline)]
    private static partial Regex Link();
}

/// <summary>When the scene happened on one side, where on the other.</summary>
public sealed partial class PoiHorizontalTextComponent(TextGraphic left, TextGraphic right) : PoiComponentBase
{
    public static void Build(Node under, string leftAligned, string rightAligned)
    {
        var row = under.Row("When And Where", 24);
        var left = row.Say("Caption", leftAligned);
        left.Node.Add(new LayoutElement { FlexibleWidth = 1 });
        row.Add(new PoiHorizontalTextComponent(left, row.Say("Caption", rightAligned)));
    }

    /// <summary>"14 May 1742 · Customs Quay", or as much of it as is known.</summary>
    public static string WhenAndWhere(SceneRecord scene) =>
        string.Join(" · ", new[] { LongDate(scene), Global.GetTermTranslationOrEmpty(scene.locationTerm) }.Where(text => text != ""));

    /// <summary>With the month's name, for a day long ago; without the weekday.</summary>
    private static string LongDate(SceneRecord scene)
    {
        if (!DateOnly.TryParseExact(scene.datetime, "yyyy/MM/dd", CultureInfo.InvariantCulture, DateTimeStyles.None, out var date)) return scene.FormatDatetime();
        string pattern = Weekday().Replace(Localisation.Culture.DateTimeFormat.LongDatePattern, "");
        return date.ToString(pattern.Trim(), Localisation.Culture);
    }

    [GeneratedRegex("dddd[,،]? *")]
    private static partial Regex Weekday();

    protected override void Refresh()
    {
        left.Text = Content.currentScene?.FormatDatetime() ?? "";
        right.Text = Global.GetTermTranslationOrEmpty(Content.currentScene?.locationTerm ?? "");
    }
}
