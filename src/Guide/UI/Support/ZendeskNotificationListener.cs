/*
 * Shows the unread count on its own node and hides that node when nothing is unread.
 */
using System.Globalization;

namespace Lumavo.Scripts.UI.Zendesk;

/// <summary>A badge with the number of unread answers from the support desk.</summary>
public sealed class ZendeskNotificationListener(TextGraphic text) : Component, IUiComponent
{
    protected override void OnCreated()
    {
        // Bound to creation, not to enabling: the badge switches its own node off and must still
        // hear the count that brings it back.
        Messages.Get<NewZendeskMessage>().AddListener(Count);
        Messages.Get<AllZendeskMessagesRead>().AddListener(Clear);
        Clear();
    }

    protected override void OnDestroyed()
    {
        Messages.Get<NewZendeskMessage>().RemoveListener(Count);
        Messages.Get<AllZendeskMessagesRead>().RemoveListener(Clear);
    }

    private void Count(int unread)
    {
        text.Text = unread.ToString(CultureInfo.InvariantCulture);
        Node.Active = unread != 0;
    }

    private void Clear() => Node.Active = false;
}
