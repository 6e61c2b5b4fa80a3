/*
 * Runs a content server over a private copy of the quay edition, takes a picture or film in a
 * simulated visit, and downloads what the QR code in the window points to. The constructor
 * prepares folder, edition and server, and as xUnit makes a new object for each test, no test
 * shares them with another. Open brings a visit to the moment before the capture, ReadCode and
 * Fetch play the phone, and Taken gives the file to compare with byte by byte.
 */
using Lumavo.ContentServer;
using Lumavo.Desktop.Script;
using Lumavo.Engine;
using Lumavo.General;
using SkiaSharp;
using ZXing;
using Edition = Lumavo.General.Edition;

namespace Lumavo.Desktop.Tests;

/// <summary>The photo corner with its server: whoever points a phone at the window gets what was just taken.</summary>
public sealed class ShareTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("lumavo-quay-").FullName;
    private readonly string edition;
    private readonly Server server;

    public ShareTests()
    {
        edition = Path.Combine(folder, "quay");
        // File.Copy makes no directories, so this one has to exist before the loop reaches the
        // files in it.
        Directory.CreateDirectory(Path.Combine(edition, "pictures"));
        string quay = Path.Combine(Edition.Shared, "..", "quay");
        // The local configuration is left out because the test writes its own under the same name
        // below.
        foreach (string file in Directory.EnumerateFiles(quay, "*", SearchOption.AllDirectories))
            if (Path.GetFileName(file) != Edition.LocalConfigurationFile) File.Copy(file, Path.Combine(edition, Path.GetRelativePath(quay, file)));
        // To look for codes, the camera's picture would be drawn several times a second.
        File.WriteAllText(Path.Combine(edition, Edition.LocalConfigurationFile), """{ "useQRMarkersForStationDetection": false }""");
        // A constructor cannot await, so the start is sent to the thread pool and waited for here.
        server = Task.Run(() => Server.Start(new() { Port = 0, Data = Path.Combine(folder, "server"), Edition = edition, IsForNetwork = true })).Result;
    }

    public void Dispose()
    {
        // The server's data lies inside the folder, so the server has to end before the folder is
        // deleted.
        Task.Run(() => server.DisposeAsync().AsTask()).Wait();
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void A_tablets_code_leads_to_exactly_the_photo_that_was_taken()
    {
        using var visit = Open("tablet");
        visit.Tap("Button.Capture");
        byte[] photo = Fetch(ReadCode(visit));
        // Assert.Single also demands that the one tap left exactly one file.
        Assert.Equal(File.ReadAllBytes(Assert.Single(Taken())), photo);
        Assert.Equal((2560, 1600), Texture.Inspect(photo) is { } picture ? (picture.Width, picture.Height) : default);
        visit.Tap("VedirUI.Another");
        visit.Wait(0.5);
        // Half a second after going back for another picture, the captured file has to be gone.
        Assert.Empty(Taken());
    }

    [Fact]
    public void A_phones_code_leads_to_exactly_the_film_that_was_taken()
    {
        using var visit = Open("phone");
        visit.Tap("VedirUI.Video");
        visit.Wait(0.5);
        visit.Tap("Button.Capture");
        visit.Wait(11.2);
        visit.Tap("Button.Capture");
        Assert.Equal(File.ReadAllBytes(Assert.Single(Taken())), Fetch(ReadCode(visit)));
    }

    /// <summary>At the quay, with the camera ready.</summary>
    private Visit Open(string device)
    {
        string address = $"{server.Address}#{server.Tokens.Author}#{server.Tokens.ReadOnly}";
        // Visit keeps Showing.Pictures and turns other values into Showing.Nothing; ReadCode needs
        // the pictures for its screenshot.
        var visit = Visit.Start(new Options { Edition = edition, Device = device, Server = address, Showing = Showing.Pictures });
        Visit.AllowEverything();
        Permissions.Set(DevicePermission.Microphone, PermissionState.Granted);
        visit.WaitFor("quay.station", 60);
        visit.WalkTo("101");
        visit.Tap("Station.OpenCamera");
        visit.FindBoard();
        visit.Do("key G");
        visit.WaitForState("ar", "sceneVisible", 20);
        visit.Tap("Button.camera");
        visit.Wait(0.5);
        return visit;
    }

    /// <summary>
    /// GetFiles throws if the folder is missing, so this can be asked only after a capture has made
    /// it.
    /// </summary>
    private static string[] Taken() => Directory.GetFiles(Path.Combine(Files.DataFolder, "captures"));

    private static string ReadCode(Visit visit)
    {
        visit.WaitFor("VedirUI.Code.Title", 300);
        visit.Wait(0.3);
        using var window = SKBitmap.Decode(Host.Screenshot());
        // Looking at them one way only, the reader misses one code in fifty.
        var reader = new BarcodeReaderGeneric { AutoRotate = true, Options = { PossibleFormats = [BarcodeFormat.QR_CODE], TryHarder = true } };
        var pixels = new RGBLuminanceSource(window.Bytes, window.Width, window.Height, RGBLuminanceSource.BitmapFormat.BGRA32);
        // Decode gives null when it finds no code; the exception then names the cause instead of a
        // failing download.
        return reader.Decode(pixels)?.Text ?? throw new ScriptException("No code can be read in the window.");
    }

    /// <summary>As a phone in the same network would.</summary>
    private static byte[] Fetch(string address)
    {
        using var web = new HttpClient();
        // An answer with an error status throws here, so an error page is never compared with the
        // photo.
        return Task.Run(() => web.GetByteArrayAsync(address)).Result;
    }
}
