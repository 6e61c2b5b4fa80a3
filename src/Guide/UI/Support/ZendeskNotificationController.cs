/*
 * Creates the one shared support node, then asks for answers in an endless routine and broadcasts
 * the unread count through Messages. Listeners such as badges hear either a count or that
 * everything is read, and need no reference to this component. Reading an answer announces the new
 * count at once, without waiting for the next round.
 */
using System.Collections;

namespace Lumavo.UI;

/// <summary>Sets up the support desk's client once, looks for answers, and announces how many are unread.</summary>
public sealed class ZendeskNotificationController : Component
{
    private const float Pause = 3;

    private int _previousNewMessageCount;

    public SupportClient zendeskMainInstance = null!;
    public SupportRequests zendeskSupportUIInstance = null!;
    public required Template zendesk;

    static ZendeskNotificationController() => Host.OnReset(static () => zendeskNode = null);

    /// <summary>What was created from <see cref="zendesk"/>; one for all.</summary>
    public static Node? zendeskNode { get; private set; }

    /// <summary>The support desk's client: who asks, their questions, the articles.</summary>
    public static readonly Template Client = Template.Of("Support Desk", static root => root.Add(new SupportRequests(root.Add(new SupportClient()))));

    protected override void OnCreated()
    {
        // A later controller stops here, so there is one node and one poll; its own two instance
        // fields stay unset.
        if (zendeskNode.Exists()) return;
        zendeskNode = zendesk.Create(Node);
        zendeskMainInstance = zendeskNode.Get<SupportClient>()!;
        zendeskSupportUIInstance = zendeskNode.Get<SupportRequests>()!;
        zendeskSupportUIInstance.HasRead += Announce;
        Clear();
        StartRoutine(Poll());
    }

    private IEnumerator Poll()
    {
        while (true)
        {
            yield return Wait.Seconds(Pause);
            // Not awaited: Announce sends the count known by then, and answers that arrive later
            // are told in the next round.
            zendeskSupportUIInstance.Refresh().Forget();
            Announce();
        }
    }

    private void Announce()
    {
        int count = zendeskSupportUIInstance.NewMessages;
        // Only the fall to zero is told as all read. Counts of 2, 0, 0 send 2, then all read, then
        // a plain 0.
        if (count == 0 && _previousNewMessageCount > 0)
        {
            Clear();
            return;
        }
        _previousNewMessageCount = count;
        Messages.Get<NewZendeskMessage>().Send(count);
    }

    private void Clear()
    {
        Messages.Get<AllZendeskMessagesRead>().Send();
        _previousNewMessageCount = 0;
    }
}
