namespace Lumavo.UI.Panels.POIPanel.Components;

// In a group tour the host's player steers those of the others, and tells them ten times a second where it is.
public sealed partial class PoiAudioComponent : IState, IHostChangedEvents, INetUpdate
{
    /// <summary>What was pressed; the numbers travel.</summary>
    public enum AudioNetTypes : byte { OnPlayButton = 0, SkipForward = 1, SkipBackwards = 2, PlaybackSpeed = 3 }

    private const double LongestWay = 2;

    /// <summary>The others were told last that the voice speaks.</summary>
    private bool isHeard;

    public void OnHostChanged(string userId)
    {
        LetSteer();
        if (GroupRole.IsHost) Send(StateNow());
    }

    /// <summary>
    /// A pause is told once more, for somebody may have missed that it was pressed. After the voice's end others may still
    /// speak: in another language it can be longer.
    /// </summary>
    public void OnNetworkUpdate()
    {
        if (hasGuests != GroupRole.IsInGuidedGroup) LetSteer();
        bool speaks = Audio.isAudioStarted && Source is { IsPlaying: true };
        if (GroupRole.IsHost && (speaks || isHeard && Source is { Time: > 0 })) Send(StateNow());
        isHeard = speaks;
    }

    public void OnStateRequested(string userId) => SendToUser(userId, StateNow());

    /// <summary>Small differences stay, for each correction can be heard. Silence is no such difference.</summary>
    public void OnStateReceived(ReceivedData networkEvent)
    {
        if (!GroupRole.Follows(networkEvent)) return;
        Serializer.GetByte();
        if (Serializer.GetByte() != (byte)NetTypes.AudioSync) return;
        bool plays = Serializer.GetBool();
        float position = Serializer.GetFloat();
        double way = (Clock.UtcNow.Ticks - (double)Serializer.GetULong()) / TimeSpan.TicksPerSecond;
        if (Source is not { Clip: { } clip } source) return;

        // More than that is a clock that goes wrong, not a slow message.
        if (plays && way is > 0 and <= LongestWay) position += (float)way;
        // In this language it may be over already.
        plays &= position < clip.Length;
        position = Math.Clamp(position, 0, clip.Length);
        bool isNear = MathF.Abs(source.Time - position) <= AudioManager.LeastApart;
        if (isNear && plays) return;
        if (!isNear) source.Time = position;
        Audio.Follow(plays);
    }

    protected override void OnDataReceived(ReceivedData networkEvent)
    {
        if (!GroupRole.Follows(networkEvent) || Serializer.GetByte() != (byte)NetTypes.AudioSync) return;
        switch ((AudioNetTypes)Serializer.GetByte())
        {
            case AudioNetTypes.OnPlayButton:
                Audio.Follow(!Audio.isAudioStarted);
                break;
            case AudioNetTypes.SkipForward:
                Audio.SkipSeconds(-Skip);
                break;
            case AudioNetTypes.SkipBackwards:
                Audio.SkipSeconds(Skip);
                break;
            case AudioNetTypes.PlaybackSpeed:
                TakeSpeed(Serializer.GetInt());
                break;
        }
    }

    /// <summary>Alone everybody may press; in a group only the host, and the others hear of it.</summary>
    private bool MayPress(AudioNetTypes action, int? speed = null)
    {
        if (!GroupRole.IsInLobby) return true;
        if (!GroupRole.IsHost) return false;
        Serializer.Reset();
        Serializer.Add(NetTypes.AudioSync);
        Serializer.Add((byte)action);
        if (speed is { } mode) Serializer.Add(mode);
        Send(Serializer.GetBuffer());
        return true;
    }

    private ArraySegment<byte> StateNow()
    {
        Serializer.Reset();
        Serializer.Add(NetTypes.State);
        Serializer.Add(NetTypes.AudioSync);
        Serializer.Add(Audio.isAudioStarted);
        Serializer.Add(Source?.Time ?? 0);
        Serializer.Add((ulong)Clock.UtcNow.Ticks);
        return Serializer.GetBuffer();
    }
}
