using System.Buffers.Binary;

namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>
/// A person's file, made fit for the server: whole, what its name says and, if it is a picture, no larger than devices show.
/// The person's own file stays as it is; the copy goes when it is disposed of.
/// </summary>
internal sealed class MediumToSend : IDisposable
{
    private const int LargestSide = 2048, SmallSide = 192;

    private readonly string name;
    private bool isCopy;

    private MediumToSend(string path) => (Path, name) = (path, NameFor(path));

    /// <summary>Only one medium is sent at a time; what a killed program left there goes with the next.</summary>
    private static string CopyFolder => System.IO.Path.Combine(Files.DataFolder, "Sending");

    /// <summary>What goes to the server.</summary>
    public string Path { get; private set; }

    /// <summary>None for sounds.</summary>
    public Texture? SmallPicture { get; private set; }

    public bool IsSound => KindOf(Path) == "audio";

    /// <summary>Throws an <see cref="InvalidDataException"/> for a file that can't be read as what it says it is.</summary>
    public static async Task<MediumToSend> Prepare(string path)
    {
        var medium = new MediumToSend(path);
        string kind = KindOf(path);
        try
        {
            if (kind == "image") await Work.Run(medium.FitPicture);
            if (kind == "video" && !await Work.Run(() => IsWholeFilm(path))) throw new InvalidDataException("The end of the film is missing.");
            if (kind == "audio") (await AudioClip.Load(path)).Destroy();
            if (!medium.isCopy && medium.name != System.IO.Path.GetFileName(path)) await Work.Run(() => File.Copy(path, medium.BeginCopy()));
            if (kind is "image" or "video") medium.SmallPicture = await Album.SmallPicture(medium.Path, SmallSide);
            return medium;
        }
        catch
        {
            medium.Dispose();
            throw;
        }
    }

    /// <summary>"image", "video", "audio" or another word.</summary>
    public static string KindOf(string path) => Mime.OfExtension(path).Split('/')[0];

    public void Dispose()
    {
        SmallPicture?.Destroy();
        if (isCopy) Directory.Delete(CopyFolder, recursive: true);
        isCopy = false;
    }

    /// <summary>
    /// By it the author finds the medium again. It changes only if the server would refuse it, or the list take it for a small
    /// picture of another medium.
    /// </summary>
    private static string NameFor(string path)
    {
        string plain = Files.ToPlainName(System.IO.Path.GetFileName(path));
        return MediaSorting.IsThumbnail(plain) ? plain.Replace('_', '-') : plain;
    }

    /// <summary>Answers where the copy goes.</summary>
    private string BeginCopy()
    {
        if (Directory.Exists(CopyFolder)) Directory.Delete(CopyFolder, recursive: true);
        Directory.CreateDirectory(CopyFolder);
        isCopy = true;
        return Path = System.IO.Path.Combine(CopyFolder, name);
    }

    private void FitPicture()
    {
        if (!PictureFile.IsWhole(Path) || Texture.Inspect(Path) is not { } size) throw new InvalidDataException("The file is no picture, or a damaged one.");
        bool isPhoto = System.IO.Path.GetExtension(Path).ToLowerInvariant() is ".jpg" or ".jpeg";
        if (isPhoto && Math.Max(size.Width, size.Height) <= LargestSide) return;
        string original = Path;
        Path = PictureFile.WriteCopy(original, BeginCopy(), LargestSide);
    }

    /// <summary>An MP4 file is a row of boxes, each of which begins with its length.</summary>
    private static bool IsWholeFilm(string path)
    {
        using var file = File.OpenRead(path);
        Span<byte> head = stackalloc byte[16];
        long at = 0;
        while (at < file.Length)
        {
            file.Position = at;
            if (file.ReadAtLeast(head, 8, throwOnEndOfStream: false) < 8) return false;
            long length = BinaryPrimitives.ReadUInt32BigEndian(head);
            // The last box may say that it goes on to the end.
            if (length == 0) return true;
            if (length == 1) length = BinaryPrimitives.ReadInt64BigEndian(head[8..]);
            if (length < 8) return false;
            at += length;
        }
        return at > 0 && at == file.Length;
    }
}
