namespace Lumavo.UI;

public static class UnreadBadges
{
    private const float Size = 66;

    /// <summary>Says how many answers nobody has read, as long as there are any; in a row it stands before the arrow.</summary>
    public static Node UnreadAnswers(this Node under)
    {
        var badge = under.Disc("Unread", Size, Theme.Colour("AccentColor"));
        var number = badge.Say("Caption", "", nameof(ColorName.PrimaryButtonForegroundColor));
        (number.Weight, number.Wraps, number.Align) = (700, false, TextAlign.Centre);
        number.Node.Rect.Fill();
        badge.Child("Spoken").Called("Support.New");
        badge.Add(new ZendeskNotificationListener(number));
        if (under.FindNode("Arrow") is { } arrow) arrow.SiblingIndex = int.MaxValue;
        return badge;
    }
}
