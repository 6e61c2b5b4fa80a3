using Lumavo.Scripts.UI.Zendesk;

namespace Lumavo.UI;

public static class UnreadBadges
{
    private const float Size = 66;

    /// <summary>Says how many answers nobody has read, as long as there are any; in a row it stands before the arrow.</summary>
    public static Node UnreadAnswers(this Node under)
    {
        var badge = under.Row("Unread", padding: new Padding(21, 6), alignment: Alignment.MiddleCentre);
        badge.Add(new LayoutElement { MinimumWidth = Size, MinimumHeight = Size });
        badge.Add(new RoundedImage { Colour = Theme.Colour("AccentColor"), Radii = new(Size / 2), TakesTouches = false });
        var number = badge.Say("Caption", "", nameof(ColorName.PrimaryButtonForegroundColor));
        (number.Weight, number.Wraps) = (700, false);
        badge.Add(new ZendeskNotificationListener(number));
        if (under.FindNode("Arrow") is { } arrow) arrow.SiblingIndex = int.MaxValue;
        return badge;
    }
}
