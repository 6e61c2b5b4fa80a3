namespace Lumavo.General;

/// <summary>Pictures and voices that the host has named, from the disk or the web. What can't be had is none, and the log says why.</summary>
internal static class StoneMedia
{
    /// <summary>Nobody sees more of a picture on a panel or a stone, and a life may have forty of them, each as large as a camera takes it.</summary>
    private const int PictureSide = 1280;

    /// <summary>Eight metres high, in the street.</summary>
    public const int FacadeSide = 2560;

    public static Task<Texture?> LoadPicture(string address, CancellationToken token, int largestSide = PictureSide) =>
        Load(address, body => Texture.Decode(body, largestSide, token), token);

    public static Task<AudioClip?> LoadSound(string address, CancellationToken token) => Load(address, body => AudioClip.Decode(body, token: token), token);

    private static async Task<T?> Load<T>(string address, Func<byte[], Task<T>> decode, CancellationToken token) where T : EngineObject
    {
        var answer = await Http.Get(address, token);
        string? reason = answer.Error;
        try
        {
            if (answer.IsSuccess) return await decode(answer.Body);
        }
        catch (Exception error) when (error is InvalidDataException or IOException)
        {
            reason = error.Message;
        }
        Log.Warning($"\"{address}\" can't be shown or heard: {reason}");
        return null;
    }
}
