using Lumavo.MessageBus;

namespace Lumavo.Bench;

/// <summary>A notice on the bus beside a plain event.</summary>
public static class NoticeBench
{
    /// <summary>One takes a few millionths of a second, which no clock tells well.</summary>
    private const int Listeners = 1000, Times = 500;

    public static void Run()
    {
        int heard = 0;
        Action plain = () => heard++;
        Action? all = null;
        for (int i = 0; i < Listeners; i++)
        {
            Messages.Get<CloseARMsg>().AddListener(plain);
            all += plain;
        }
        Report.Compare($"{Times} notices to {Listeners} listeners", limit: 1.1,
            Cost.OfFrames(() => Repeat(() => Messages.Get<CloseARMsg>().Send())), $"{Times} plain events", Cost.OfFrames(() => Repeat(all!)));
        Messages.Get<CloseARMsg>().RemoveAllListeners();
    }

    private static void Repeat(Action send)
    {
        for (int i = 0; i < Times; i++) send();
    }
}
