/*
 * Checks the message bus: Messages.Get gives one object for each message type, which keeps its
 * listeners and calls them within Send. Listeners are added in code or by a MessageListener on a
 * node, and a MessageSender finds its message by the full name of its type.
 */
namespace Lumavo.Tests.Foundation;

public class MessageTests : GuideTest
{
    [Fact]
    public void Every_kind_of_notice_has_one_object_and_its_full_name()
    {
        Assert.Same(Messages.Get<CloseARMsg>(), Messages.Get<CloseARMsg>());
        Assert.Equal("Lumavo.MessageBus.CloseARMsg", Messages.Get<CloseARMsg>().Hash);
        // A fixed number, so adding or removing a message type means changing it here.
        Assert.Equal(42, MessageTypes.All.Distinct().Count());
        Assert.All(MessageTypes.All, type => Assert.Equal(type.FullName, ((IMessage)Messages.Get(type)).Hash));
    }

    [Fact]
    public void Listeners_are_called_in_order_as_often_as_they_were_added()
    {
        var heard = new List<string>();
        void First() => heard.Add("first");
        var message = Messages.Get<CloseARMsg>();
        message.AddListener(First);
        message.AddListener(() => heard.Add("second"));
        message.AddListener(First);
        message.Send();
        // Takes away one of the two entries, and the later one: the second send gives "first",
        // "second". The method is found although each mention of First may make a new delegate,
        // because delegates are compared by method and target.
        message.RemoveListener(First);
        message.Send();
        Assert.Equal(["first", "second", "first", "first", "second"], heard);
    }

    [Fact]
    public void A_listener_added_during_a_send_hears_the_next_one()
    {
        var heard = new List<int>();
        var message = Messages.Get<NewZendeskMessage>();
        // Adds during the send of 3 only. The new listener misses that 3, and the 4 reaches it
        // once.
        message.AddListener(count => { if (count == 3) message.AddListener(heard.Add); });
        message.Send(3);
        Assert.Empty(heard);
        message.Send(4);
        Assert.Equal([4], heard);
    }

    [Fact]
    public void A_listener_that_fails_is_the_senders_business()
    {
        bool later = false;
        var message = Messages.Get<CloseARMsg>();
        message.AddListener(() => throw new InvalidOperationException());
        message.AddListener(() => later = true);
        // The exception passes through Send to the caller, and the listeners after the failing one
        // aren't called.
        Assert.Throws<InvalidOperationException>(message.Send);
        Assert.False(later);
    }

    [Fact]
    public void Sending_to_a_thousand_listeners_allocates_nothing()
    {
        int heard = 0;
        for (int i = 0; i < 1000; i++) Messages.Get<CloseARMsg>().AddListener(() => heard++);
        // A first send gets one-time allocations out of the way before measuring. It is also why
        // 2000 calls are expected and not 1000.
        Messages.Get<CloseARMsg>().Send();
        long before = GC.GetAllocatedBytesForCurrentThread();
        Messages.Get<CloseARMsg>().Send();
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
        Assert.Equal(2000, heard);
    }

    /// <summary>
    /// Three sends are made, one with the node active and two without: the bound listener hears 1,
    /// the other all 3.
    /// </summary>
    [Theory]
    [InlineData(true, 1)]
    [InlineData(false, 3)]
    public void A_wired_listener_hears_while_its_node_is_active(bool onlyCallWhenNodeActive, int expected)
    {
        int heard = 0;
        var node = new Node("Listener");
        var listener = new MessageListener { messageName = typeof(CloseARMsg).FullName!, onlyCallWhenNodeActive = onlyCallWhenNodeActive };
        listener.onMessageReceived.Wire(() => heard++);
        node.Add(listener);
        var sender = new Node("Sender").Add(new MessageSender { messageName = typeof(CloseARMsg).FullName! });

        sender.Send();
        node.Active = false;
        sender.Send();
        sender.Send();
        Assert.Equal(expected, heard);

        // Destroying the node ends the listening in both cases, even for the listener that ignores
        // whether its node is active.
        node.DestroyNow();
        sender.Send();
        Assert.Equal(expected, heard);
    }

    /// <summary>
    /// The first message exists but carries a number, which a MessageSender has no field for in its
    /// use here; the second name belongs to no message. Both end in the same kind of exception when
    /// sent.
    /// </summary>
    [Theory]
    [InlineData("Lumavo.MessageBus.NewZendeskMessage")]
    [InlineData("Lumavo.MessageBus.NoSuchMsg")]
    public void Scene_components_refuse_what_they_cannot_send(string name) =>
        Assert.Throws<ArgumentException>(new MessageSender { messageName = name }.Send);
}
