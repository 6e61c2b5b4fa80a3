namespace Lumavo.Network;

/// <summary>Carries tour commands between the devices of a group, and vouches for who sent them.</summary>
public interface ITourTransport
{
    /// <summary>This device's id in the group; empty until it has joined.</summary>
    string PeerId { get; }

    bool IsRunning { get; }

    /// <summary>So much is on its way that answers had better wait.</summary>
    bool IsFull { get; }

    /// <summary>Harmless while it runs already.</summary>
    void Start();

    void Stop();

    /// <summary>An empty peer means all of them.</summary>
    void Send(string command, string toPeer, bool reliably);
}

/// <summary>The sender as the transport knows it.</summary>
/// <param name="MaySteer">A guide's or a creator's device.</param>
/// <param name="ClockAhead">Milliseconds by which its clock is ahead of ours.</param>
public readonly record struct TourSender(string PeerId, bool MaySteer, long ClockAhead = 0);
